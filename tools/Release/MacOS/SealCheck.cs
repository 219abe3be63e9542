using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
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
            if ((entry.ExternalAttributes >> 16 & 0b001_001_001) == 0b001_001_001) _programs.Add(entry.FullName);
        }
    }

    public static void Verify(string path)
    {
        var package = new SealCheck(path);
        var root = package._files.Keys.First(static file => file.Contains(Contents, StringComparison.Ordinal)).Split(Contents)[0] + Contents;
        var info = ReadList(package._files[$"{root}Info.plist"]);
        var mainProgram = $"{root}MacOS/{info["CFBundleExecutable"].Value}";
        Demand(package._programs.Contains(mainProgram), mainProgram, "is not marked as executable");
        package.CheckList(root, mainProgram);
        foreach (var (name, content) in package._files)
        {
            Demand(content is not [0xCA, 0xFE, 0xBA, 0xBE, ..], name, "has code for several processors");
            if (content is not [0xCF, 0xFA, 0xED, 0xFE, ..]) continue;
            var isMain = name == mainProgram;
            package.CheckSignature(
                name, isMain ? info["CFBundleIdentifier"].Value : null,
                isMain ? [package._files[$"{root}Info.plist"], null, package._files[$"{root}_CodeSignature/CodeResources"]] : []);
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
        var listed = _files.Keys.Where(file => file.StartsWith(root, StringComparison.Ordinal)).Except(covered).ToList();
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

    /// <param name="coveredFiles">
    /// What the signature must cover besides the file's own pages, in the
    /// order of its slots. Null stands for the requirements, which are part of the signature.
    /// </param>
    private void CheckSignature(string file, string? requiredIdentifier, byte[]?[] coveredFiles)
    {
        var image = _files[file];
        int signatureStart = 0, signatureLength = 0, linkEnd = 0;
        var command = 32;
        for (var commandsLeft = ReadLittleEndian(image, 16); commandsLeft > 0; commandsLeft--)
        {
            if (ReadLittleEndian(image, command) == 0x1D) // the position of the signature
            {
                signatureStart = ReadLittleEndian(image, command + 8);
                signatureLength = ReadLittleEndian(image, command + 12);
            }
            // 0x19 describes a segment. The last one contains the signature.
            if (ReadLittleEndian(image, command) == 0x19 && Encoding.ASCII.GetString(image, command + 8, 10) == "__LINKEDIT")
            {
                linkEnd = ReadLittleEndian(image, command + 40) + ReadLittleEndian(image, command + 48);
                Demand(ReadLittleEndian(image, command + 32) >= ReadLittleEndian(image, command + 48), file, "is longer than the memory it requests");
            }
            command += ReadLittleEndian(image, command + 4);
        }
        Demand(command == 32 + ReadLittleEndian(image, 20), file, "states the wrong length for its commands");
        Demand(signatureStart > 0 && signatureStart % 16 == 0, file, "is not signed");
        Demand(linkEnd == image.Length && signatureStart + signatureLength == image.Length, file, "does not end with its signature");

        var signature = image.AsSpan(signatureStart);
        Demand(ReadBigEndian(signature, 0) == 0xFADE0CC0 && ReadBigEndian(signature, 4) <= signatureLength, file, "has no list of signatures");
        var blobs = new Dictionary<uint, byte[]>();
        for (var i = 0; i < ReadBigEndian(signature, 8); i++)
        {
            var start = (int)ReadBigEndian(signature, 16 + 8 * i);
            blobs.Add(ReadBigEndian(signature, 12 + 8 * i), signature.Slice(start, (int)ReadBigEndian(signature, start + 4)).ToArray());
        }
        var directory = blobs[0];
        Demand(
            ReadBigEndian(directory, 0) == 0xFADE0C02 && ReadBigEndian(directory, 12) == 2 && directory[36..40] is [32, 2, _, 12],
            file, "has an unexpected kind of signature");
        var identifier = Encoding.UTF8.GetString(directory.AsSpan((int)ReadBigEndian(directory, 20))).Split('\0')[0];
        Demand(identifier.Length > 0 && (requiredIdentifier == null || identifier == requiredIdentifier), file, $"is signed as '{identifier}'");
        Demand(ReadBigEndian(directory, 32) == signatureStart, file, "is not signed up to its end");

        var slots = (int)ReadBigEndian(directory, 24);
        var pages = (int)ReadBigEndian(directory, 28);
        var hashes = (int)ReadBigEndian(directory, 16);
        Demand(pages == (signatureStart + 4095) / 4096 && hashes + 32 * pages == directory.Length, file, "is only partly signed");
        for (var i = 0; i < pages; i++)
            Demand(HasHash(i, image.AsSpan(4096 * i, Math.Min(4096, signatureStart - 4096 * i))), file, $"differs from its signature on page {i}");
        Demand(slots >= Math.Max(2, coveredFiles.Length), file, "has a signature that covers too little");
        for (var slot = 1; slot <= slots; slot++)
        {
            var content = slot == 2 ? blobs[2] : slot <= coveredFiles.Length ? coveredFiles[slot - 1] : null;
            var isCorrect = content == null ? !directory.AsSpan(hashes - 32 * slot, 32).ContainsAnyExcept((byte)0) : HasHash(-slot, content);
            Demand(isCorrect, file, $"has a signature that covers something else in slot {slot}");
        }

        bool HasHash(int index, ReadOnlySpan<byte> content) => directory.AsSpan(hashes + 32 * index, 32).SequenceEqual(SHA256.HashData(content));
    }

    private static Dictionary<string, XElement> ReadList(byte[] file)
    {
        using var reader = XmlReader.Create(new MemoryStream(file), new() { DtdProcessing = DtdProcessing.Ignore });
        return ReadList(XDocument.Load(reader).Root!.Element("dict")!);
    }

    private static Dictionary<string, XElement> ReadList(XElement list) =>
        list.Elements("key").ToDictionary(static key => key.Value, static key => (XElement)key.ElementsAfterSelf().First());

    private static int ReadLittleEndian(byte[] image, int offset) => BinaryPrimitives.ReadInt32LittleEndian(image.AsSpan(offset));

    private static uint ReadBigEndian(ReadOnlySpan<byte> image, int offset) => BinaryPrimitives.ReadUInt32BigEndian(image[offset..]);

    private static void Demand(bool condition, string file, string problem)
    {
        if (!condition) throw new InvalidDataException($"[SealCheck] {file} {problem}");
    }
}
