/*
 * Checks that GuardedFile keeps a usable JSON text through crashes, damage, locked files and full
 * disks. The tests write through a TestDisk, which can simulate a full disk and reports the folder
 * at moments when a crash could happen. They then open the same path again, as a restarted program
 * would, and compare state and text. The backup at BackupPath holds the previous good text and is
 * what a damaged file is restored from.
 */
namespace Stagix.Tests;

public sealed class GuardedFileTests : IDisposable
{
    /// <summary>A disk on which a virus scanner locks each new file for a moment.</summary>
    private sealed class ScannedDisk : Disk
    {
        /// <summary>
        /// Set by a write and cleared by the next read, which fails. So just one read fails after a
        /// write, and a second attempt succeeds.
        /// </summary>
        private bool _isLocked;

        public override void Write(string path, string text)
        {
            base.Write(path, text);
            _isLocked = true;
        }

        public override string Read(string path)
        {
            if (!_isLocked) return base.Read(path);
            _isLocked = false;
            throw new IOException("Another process is using the file");
        }
    }

    private readonly TestDisk _disk = new();

    public void Dispose() => _disk.Dispose();

    /// <summary>
    /// Creates a new object for the same path, so nothing remembered by an earlier one can hide
    /// what is really on the disk.
    /// </summary>
    private GuardedFile Open(bool mayBeDeleted = false) => new(_disk.At("save.json"), disk: _disk, mayBeDeleted: mayBeDeleted);

    [Theory]
    [InlineData("[2]", false, "[2]")]
    [InlineData("[2, \"cut o", false, "[1]")]
    [InlineData("[2, \"cut o", true, "[1]")]
    [InlineData(null, false, "[1]")]
    [InlineData(null, true, null)]
    public void A_crash_while_writing_leaves_either_the_old_or_the_new_text(string? currentText, bool mayBeDeleted, string? expectedOldText)
    {
        var file = Open();
        Assert.Equal(new(StoredState.Missing, null), file.Read());
        file.Write("[1]");
        file.Write("[2]");
        // The backup holds "[1]" by now. A cut or missing file falls back to it, unless deletion
        // is allowed: then a missing file counts as deliberately deleted and gives null.
        if (currentText == null) File.Delete(file.Path);
        else File.WriteAllText(file.Path, currentText);

        var textsAfterCrash = new List<string?>();
        // Reads the folder as it was at the simulated crash, with a new object that knows nothing
        // of the interrupted write.
        _disk.Crashed = folder => textsAfterCrash.Add(new GuardedFile(Path.Combine(folder, "save.json"), mayBeDeleted: mayBeDeleted).Read().Text);
        Open(mayBeDeleted).Write("[3]");
        Assert.All(textsAfterCrash, text => Assert.True(text == expectedOldText || text == "[3]"));
        // After the last step the new text must be in place. This also fails if no crash was
        // simulated at all, which Assert.All would accept.
        Assert.Equal("[3]", textsAfterCrash[^1]);
    }

    [Fact]
    public void A_damaged_file_is_set_aside_and_never_becomes_the_backup()
    {
        var file = Open();
        file.Write("[1]");
        file.Write("[2]");
        File.WriteAllText(file.Path, "{ \"cut\": \"o");

        file = Open();
        Assert.Equal(new(StoredState.Restored, "[1]"), file.Read());
        // Reading alone moves nothing. The damaged file is only set aside by the write that
        // follows.
        Assert.Equal(["save.json", "save.json.bak"], _disk.Names);
        file.Write("[3]");
        Assert.Equal("{ \"cut\": \"o", File.ReadAllText(Directory.GetFiles(_disk.Folder, "*.corrupt-*").Single()));
        Assert.Equal("[1]", File.ReadAllText(file.BackupPath));

        // The text is valid JSON, but its reader can't use it.
        Assert.Equal(new(StoredState.Restored, "[1]"), file.RejectNewest());
        // This write sets the rejected "[3]" aside, which makes the second corrupt file.
        file.Write("[4]");
        Assert.Equal(2, Directory.GetFiles(_disk.Folder, "*.corrupt-*").Length);
        Assert.Equal(new(StoredState.Intact, "[4]"), file.Read());

        // Another program damages the file after it was read.
        File.WriteAllText(file.Path, "[4");
        file.Write("[5]");
        Assert.Equal(3, Directory.GetFiles(_disk.Folder, "*.corrupt-*").Length);
        Assert.Equal("[1]", File.ReadAllText(file.BackupPath));

        // An empty file isn't JSON, and neither are two values in a row. With both copies
        // unusable, there is nothing left to restore.
        File.WriteAllText(file.Path, "");
        File.WriteAllText(file.BackupPath, "{} {}");
        Assert.Equal(new(StoredState.Damaged, null), Open().Read());
    }

    [Fact]
    public void A_virus_scanner_may_read_the_new_text_first()
    {
        // The first read after the write fails on this disk, and Write has to cope with that
        // instead of throwing.
        new GuardedFile(_disk.At("save.json"), disk: new ScannedDisk()).Write("[1]");
        Assert.Equal(new(StoredState.Intact, "[1]"), Open().Read());
    }

    [Fact]
    public async Task Concurrent_writes_stay_in_order_and_failed_ones_keep_the_old_text()
    {
        var file = Open();
        // Starts all 20 writes without waiting in between. They must take effect in the order of
        // the calls, so "[19]" ends up in the file and "[18]" in the backup. Reads in the meantime
        // may find no file yet, but must not have to resort to the backup.
        var writing = Task.WhenAll(Enumerable.Range(0, 20).Select(i => file.WriteAsync($"[{i}]")));
        while (!writing.IsCompleted) Assert.NotEqual(StoredState.Restored, file.Read().State);
        await writing;
        Assert.Equal("[19]", file.Read().Text);
        Assert.Equal("[18]", File.ReadAllText(file.BackupPath));

        _disk.IsFull = true;
        Assert.Throws<IOException>(() => file.Write("[20]"));
        _disk.IsFull = false;
        // Text that isn't valid JSON is refused and leaves the stored text alone. The write of
        // "[22]" further down shows that a failed write doesn't block later ones.
        Assert.Throws<InvalidDataException>(() => file.Write("[21"));
        Assert.Equal(new(StoredState.Intact, "[19]"), Open().Read());
        file.Write("[22]");
        Assert.Equal("[22]", Open().Read().Text);
    }
}
