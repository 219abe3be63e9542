using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Release;

/// <summary>
/// Signs programs and libraries for macOS, which runs nothing without a signature. A signature without a developer's name, as here, only
/// lists hashes of what it covers. It shows that a file is intact, not who made it.
/// </summary>
static class MachImage
{
    private const uint Magic = 0xFEEDFACF;
    private const int ArmProcessor = 0x0100000C, IntelProcessor = 0x01000007;

    /// <summary>The signature has a hash for each page of the file. It states the length of a page as a power of two.</summary>
    private const int PageLengthExponent = 12, SignedPageLength = 1 << PageLengthExponent;

    private const int HashLength = 32;

    /// <summary>The beginning of a file with images for several processors: their number, and an entry for each with its position and length.</summary>
    private static class Universal
    {
        public const uint Magic = 0xCAFEBABE;
        public const int ImageCount = 4, Entries = 8, EntryLength = 20, Processor = 0, ImageStart = 8, ImageLength = 12;
    }

    /// <summary>The header at the beginning of an image, followed by the commands. These are the positions of its values, and its length.</summary>
    private static class Header
    {
        public const int Processor = 4, FileKind = 12, CommandCount = 16, CommandsLength = 20, Length = 32;

        /// <summary>The kind of a file that can be started, as opposed to a library.</summary>
        public const int Program = 2;
    }

    /// <summary>A command that loads a part of the file into memory. The positions are relative to the command, or to one of its sections.</summary>
    private static class Segment
    {
        public const uint Kind = 0x19;
        public const int Name = 8, MemoryLength = 32, FileStart = 40, FileLength = 48, SectionCount = 64, Sections = 72, SectionLength = 80, SectionStart = 48;
    }

    /// <summary>The command with the position of the signature.</summary>
    private static class SignatureCommand
    {
        public const uint Kind = 0x1D;
        public const int Start = 8, Length = 16;
    }

    /// <summary>The parts of a signature. Each starts with its kind and its length.</summary>
    private static class SignaturePart
    {
        public const uint Signature = 0xFADE0CC0, Directory = 0xFADE0C02, Requirements = 0xFADE0C01, Certificate = 0xFADE0B01;
    }

    public static bool Is(ReadOnlySpan<byte> content) => content.Length > Header.Length && BinaryPrimitives.ReadUInt32LittleEndian(content) == Magic;

    /// <summary>Returns only the code for the player's processor, because some libraries contain code for several.</summary>
    public static byte[] SelectProcessor(byte[] content, string system)
    {
        if (content.Length < Header.Length || BinaryPrimitives.ReadUInt32BigEndian(content) != Universal.Magic) return content;
        var processor = system.EndsWith("arm64", StringComparison.Ordinal) ? ArmProcessor : IntelProcessor;
        for (var i = 0; i < ReadBigEndian(content, Universal.ImageCount); i++)
        {
            var entry = Universal.Entries + Universal.EntryLength * i;
            if (ReadBigEndian(content, entry + Universal.Processor) != processor) continue;
            var start = ReadBigEndian(content, entry + Universal.ImageStart);
            return content.AsSpan(start, ReadBigEndian(content, entry + Universal.ImageLength)).ToArray();
        }
        throw new InvalidDataException($"[MachImage] A universal binary contains no code for {system}");
    }

    /// <summary>Returns the same image with a new signature.</summary>
    /// <param name="name">The name by which the system identifies the image.</param>
    /// <param name="info">The application's Info.plist, if this is its main program.</param>
    /// <param name="seal">The list of the application's other files, if this is its main program.</param>
    public static byte[] Sign(byte[] image, string name, byte[]? info = null, byte[]? seal = null)
    {
        var commands = FindCommands(image).ToList();
        var signatureCommand = commands.Find(static command => command.Kind == SignatureCommand.Kind).Offset;
        // The signature is always at the end of a file. The new one replaces the old one.
        var codeLength = signatureCommand > 0 ? Read(image, signatureCommand + SignatureCommand.Start) : (int)RoundUp(image.Length, 16);
        var code = new byte[codeLength];
        image.AsSpan(0, Math.Min(code.Length, image.Length)).CopyTo(code);
        if (signatureCommand == 0) signatureCommand = AddSignatureCommand(code, commands, name);

        var textLength = (int)ReadLong(image, FindSegment(image, commands, "__TEXT") + Segment.FileLength);
        // The signed code contains the signature's length. That doesn't depend on the code, so a first signature shows how long the final one will be.
        var signatureLength = BuildSignature(code, name, textLength, info, seal).Length;
        Write(code, signatureCommand, (int)SignatureCommand.Kind, SignatureCommand.Length, code.Length, signatureLength);
        SetFileEnd(code, FindSegment(image, commands, "__LINKEDIT"), code.Length + signatureLength);
        return [.. code, .. BuildSignature(code, name, textLength, info, seal)];
    }

    /// <summary>Builds the signature: a directory of hashes, the requirements for the signature itself, and an empty place for a certificate.</summary>
    private static byte[] BuildSignature(byte[] code, string name, int textLength, byte[]? info, byte[]? seal)
    {
        var requirements = BuildPart(SignaturePart.Requirements, ToBigEndian(0));
        // The hash of content that doesn't exist consists of zeros.
        var infoHash = info == null ? new byte[HashLength] : SHA256.HashData(info);
        byte[][] contentHashes = [infoHash, SHA256.HashData(requirements)];
        if (seal != null) contentHashes = [.. contentHashes, SHA256.HashData(seal)];
        (int Number, byte[] Content)[] parts =
        [
            (0, BuildDirectory(code, name, textLength, contentHashes)),
            (2, requirements),
            (0x10000, BuildPart(SignaturePart.Certificate, [])),
        ];

        // The parts follow an index with the number and the position of each.
        const int indexStart = 12, indexEntryLength = 8;
        var index = new List<byte>();
        var position = indexStart + indexEntryLength * parts.Length;
        foreach (var (number, content) in parts)
        {
            index.AddRange([.. ToBigEndian(number), .. ToBigEndian(position)]);
            position += content.Length;
        }
        return BuildPart(SignaturePart.Signature, [.. ToBigEndian(parts.Length), .. index, .. parts.SelectMany(static part => part.Content)]);
    }

    /// <param name="contentHashes">The hashes of what the signature covers besides the code.</param>
    private static byte[] BuildDirectory(byte[] code, string name, int textLength, byte[][] contentHashes)
    {
        const int headerLength = 88;
        var identifier = Encoding.UTF8.GetBytes($"{name}\0");
        var pages = code.Chunk(SignedPageLength).ToList();
        var isProgram = Read(code, Header.FileKind) == Header.Program;
        return BuildPart(SignaturePart.Directory,
        [
            .. ToBigEndian(0x20400), // the version of the format
            .. ToBigEndian(2), // signed without a developer's certificate
            .. ToBigEndian(headerLength + identifier.Length + contentHashes.Length * HashLength), // where the hashes of the pages start
            .. ToBigEndian(headerLength), // where the identifier starts
            .. ToBigEndian(contentHashes.Length),
            .. ToBigEndian(pages.Count),
            .. ToBigEndian(code.Length),
            HashLength,
            2, // SHA-256
            0, // any platform
            PageLengthExponent,
            .. new byte[24], // not used
            .. ToBigEndian(0L), // where the part with the program's code starts
            .. ToBigEndian((long)textLength),
            .. ToBigEndian(isProgram ? 1L : 0),
            .. identifier,
            .. contentHashes.Reverse().SelectMany(static hash => hash),
            .. pages.SelectMany(static page => SHA256.HashData(page)),
        ]);
    }

    /// <summary>Extends the last segment to the end of the file. In memory, a segment takes up whole pages.</summary>
    private static void SetFileEnd(byte[] image, int lastSegment, int fileLength)
    {
        var pageLength = Read(image, Header.Processor) == ArmProcessor ? 0x4000 : 0x1000;
        var length = fileLength - ReadLong(image, lastSegment + Segment.FileStart);
        WriteLong(image, lastSegment + Segment.MemoryLength, RoundUp(length, pageLength));
        WriteLong(image, lastSegment + Segment.FileLength, length);
    }

    private static IEnumerable<(uint Kind, int Offset)> FindCommands(byte[] image)
    {
        var offset = Header.Length;
        for (var i = 0; i < Read(image, Header.CommandCount); i++)
        {
            yield return ((uint)Read(image, offset), offset);
            offset += Read(image, offset + 4);
        }
    }

    private static int FindSegment(byte[] image, List<(uint Kind, int Offset)> commands, string name) => commands.First(command =>
        command.Kind == Segment.Kind && image.AsSpan(command.Offset + Segment.Name, 16).TrimEnd((byte)0).SequenceEqual(Encoding.ASCII.GetBytes(name))).Offset;

    /// <summary>Adds the command for a signature in the space that linkers leave between the commands and the code. Returns its position.</summary>
    private static int AddSignatureCommand(byte[] image, List<(uint Kind, int Offset)> commands, string name)
    {
        var commandsLength = Read(image, Header.CommandsLength);
        var offset = Header.Length + commandsLength;
        var codeStart = commands.Where(static command => command.Kind == Segment.Kind)
            .SelectMany(command => FindSections(image, command.Offset))
            .Where(static start => start > 0)
            .Min();
        if (offset + SignatureCommand.Length > codeStart) throw new InvalidDataException($"[MachImage] {name} has no space for a signature");
        Write(image, Header.CommandCount, commands.Count + 1, commandsLength + SignatureCommand.Length);
        return offset;
    }

    /// <summary>Returns where the sections of a segment start in the file.</summary>
    private static IEnumerable<int> FindSections(byte[] image, int segment)
    {
        for (var i = 0; i < Read(image, segment + Segment.SectionCount); i++)
            yield return Read(image, segment + Segment.Sections + Segment.SectionLength * i + Segment.SectionStart);
    }

    /// <summary>Returns part of a signature: its kind, its length including these two numbers, and its content.</summary>
    private static byte[] BuildPart(uint kind, byte[] content) => [.. ToBigEndian((int)kind), .. ToBigEndian(8 + content.Length), .. content];

    /// <summary>Rounds a length up to a multiple of a number.</summary>
    private static long RoundUp(long length, int multiple) => (length + multiple - 1) / multiple * multiple;

    private static byte[] ToBigEndian(int number)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, number);
        return bytes;
    }

    private static byte[] ToBigEndian(long number)
    {
        var bytes = new byte[8];
        BinaryPrimitives.WriteInt64BigEndian(bytes, number);
        return bytes;
    }

    private static int ReadBigEndian(byte[] image, int offset) => BinaryPrimitives.ReadInt32BigEndian(image.AsSpan(offset));

    private static int Read(byte[] image, int offset) => BinaryPrimitives.ReadInt32LittleEndian(image.AsSpan(offset));

    private static long ReadLong(byte[] image, int offset) => BinaryPrimitives.ReadInt64LittleEndian(image.AsSpan(offset));

    private static void WriteLong(byte[] image, int offset, long number) => BinaryPrimitives.WriteInt64LittleEndian(image.AsSpan(offset), number);

    private static void Write(byte[] image, int offset, params ReadOnlySpan<int> numbers)
    {
        foreach (var number in numbers)
        {
            BinaryPrimitives.WriteInt32LittleEndian(image.AsSpan(offset), number);
            offset += 4;
        }
    }
}
