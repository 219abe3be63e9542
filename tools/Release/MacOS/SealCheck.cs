/*
 * Reads the whole zip into memory, so that each later check works on the bytes as packed. Verify
 * takes the main program's name from Info.plist, compares the list of resources with the files,
 * and then passes each 64-bit image to SignatureCheck. That class reports its failures through
 * Demand too, so the first broken rule ends the check with an exception. MacApplication's package
 * is checked this way after its zip is written.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using System.Xml;
using System.Xml.Linq;

namespace Release;

/// <summary>
/// Checks a macOS package as the system does before it starts anything, and throws if the system would reject it. It shares no code
/// with the classes that write the signatures, so that both can't have the same bug.
/// </summary>
sealed class SealCheck
{
    private const string Contents = ".app/Contents/";

    private readonly Dictionary<string, byte[]> _files = [];
    private readonly HashSet<string> _programs = [];

    private SealCheck(string path)
    {
        using var zip = ZipFile.OpenRead(path);
        foreach (var entry in zip.Entries)
        {
            using var content = new MemoryStream();
            using (var packed = entry.Open()) packed.CopyTo(content);
            _files.Add(entry.FullName, content.ToArray());
            // The upper 16 bits of the attributes hold the Unix permissions. Owner, group and
            // others must all have the right to execute: 755 counts, 744 doesn't.
            if ((entry.ExternalAttributes >> 16 & 0b001_001_001) == 0b001_001_001) _programs.Add(entry.FullName);
        }
    }

    public static void Verify(string path)
    {
        var package = new SealCheck(path);
        // For "X.app/Contents/Info.plist" this gives "X.app/Contents/". Everything below builds on
        // this prefix, including its final slash.
        var root = package._files.Keys.First(static file => file.Contains(Contents, StringComparison.Ordinal)).Split(Contents)[0] + Contents;
        var info = ReadList(package._files[$"{root}Info.plist"]);
        var mainProgram = $"{root}MacOS/{info["CFBundleExecutable"].Value}";
        Demand(package._programs.Contains(mainProgram), mainProgram, "is not marked as executable");
        package.CheckList(root, mainProgram);
        foreach (var (name, content) in package._files)
        {
            Demand(content is not [0xCA, 0xFE, 0xBA, 0xBE, ..], name, "has code for several processors");
            if (content is not [0xCF, 0xFA, 0xED, 0xFE, ..]) continue;
            var signature = new SignatureCheck(name, content);
            // Without arguments, the signature must have zeros in place of the hashes of
            // Info.plist and the list.
            if (name != mainProgram) signature.Check();
            else signature.Check(info["CFBundleIdentifier"].Value, package._files[$"{root}Info.plist"], package._files[$"{root}_CodeSignature/CodeResources"]);
        }
    }

    /// <summary>
    /// Checks that the list contains every file with its hash, and nothing else. The files that the main program's signature covers directly aren't in the
    /// list.
    /// </summary>
    private void CheckList(string root, string mainProgram)
    {
        var seal = ReadList(_files[$"{root}_CodeSignature/CodeResources"]);
        var hashes = ReadList(seal["files2"]);
        var oldHashes = ReadList(seal["files"]);
        var covered = new[] { mainProgram, $"{root}Info.plist", $"{root}_CodeSignature/CodeResources" };
        // Files beside the application, such as the guide, are outside the root and needn't be
        // listed.
        var listed = _files.Keys.Where(file => file.StartsWith(root, StringComparison.Ordinal)).Except(covered).ToList();
        // With equal counts, finding each file in both lists below also proves that neither list
        // names a file that is missing.
        Demand(listed.Count == hashes.Count && listed.Count == oldHashes.Count, root, $"has {listed.Count} files, but {hashes.Count} are listed");
        foreach (var file in listed)
        {
            var name = file[root.Length..];
            Demand(name.StartsWith("Resources/", StringComparison.Ordinal), file, "is in a folder that may only contain programs");
            Demand(
                hashes.TryGetValue(name, out var hash) && IsHash(ReadList(hash)["hash2"], SHA256.HashData(_files[file])),
                file, "differs from its hash in the list");
            Demand(
                oldHashes.TryGetValue(name, out var oldHash) && IsHash(oldHash, SHA1.HashData(_files[file])),
                file, "differs from its hash in the list for older systems");
        }

        static bool IsHash(XElement element, byte[] hash) => element.Name == "data" && Convert.FromBase64String(element.Value).AsSpan().SequenceEqual(hash);
    }

    public static void Demand(bool condition, string file, string problem)
    {
        if (!condition) throw new InvalidDataException($"[SealCheck] {file} {problem}");
    }

    private static Dictionary<string, XElement> ReadList(byte[] file)
    {
        // Property lists usually begin with a DOCTYPE, which the reader's default settings reject
        // with an exception.
        using var reader = XmlReader.Create(new MemoryStream(file), new() { DtdProcessing = DtdProcessing.Ignore });
        return ReadList(XDocument.Load(reader).Root!.Element("dict")!);
    }

    private static Dictionary<string, XElement> ReadList(XElement list) =>
        list.Elements("key").ToDictionary(static key => key.Value, static key => (XElement)key.ElementsAfterSelf().First());
}
