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
    private const uint Magic = 0xFEEDFACF, UniversalMagic = 0xCAFEBABE;
    private const int ArmProcessor = 0x0100000C, IntelProcessor = 0x01000007;
    private const int SignedPageLength = 4096, HashLength = 32;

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

    public static bool Is(ReadOnlySpan<byte> content) => content.Length > Header.Length && BinaryPrimitives.ReadUInt32LittleEndian(content) == Magic;

    /// <summary>Returns only the code for the player's processor, because some libraries contain code for several.</summary>
    public static byte[] SelectProcessor(byte[] content, string system)
    {
        if (content.Length < Header.Length || BinaryPrimitives.ReadUInt32BigEndian(content) != UniversalMagic) return content;
        var processor = system.EndsWith("arm64", StringComparison.Ordinal) ? ArmProcessor : IntelProcessor;
        for (var i = 0; i < ReadBig(content, 4); i++)
        {
            var entry = 8 + 20 * i;
            if (ReadBig(content, entry) == processor) return content.AsSpan(ReadBig(content, entry + 8), ReadBig(content, entry + 12)).ToArray();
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
        var code = new byte[signatureCommand > 0 ? Read(image, signatureCommand + SignatureCommand.Start) : (image.Length + 15) & ~15];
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
        var requirements = Blob(0xFADE0C01, ToBigEndian(0));
        byte[][] specialHashes = [info == null ? new byte[HashLength] : SHA256.HashData(info), SHA256.HashData(requirements)];
        if (seal != null) specialHashes = [.. specialHashes, SHA256.HashData(seal)];
        var directory = BuildDirectory(code, name, textLength, specialHashes);
        const int indexLength = 12 + 3 * 8;
        return Blob(0xFADE0CC0,
        [
            .. ToBigEndian(3),
            .. ToBigEndian(0), .. ToBigEndian(indexLength),
            .. ToBigEndian(2), .. ToBigEndian(indexLength + directory.Length),
            .. ToBigEndian(0x10000), .. ToBigEndian(indexLength + directory.Length + requirements.Length),
            .. directory, .. requirements, .. Blob(0xFADE0B01, []),
        ]);
    }

    private static byte[] BuildDirectory(byte[] code, string name, int textLength, byte[][] specialHashes)
    {
        var identifier = Encoding.UTF8.GetBytes($"{name}\0");
        var pages = code.Chunk(SignedPageLength).ToList();
        const int headerLength = 88;
        return Blob(0xFADE0C02,
        [
            .. ToBigEndian(0x20400), // the version of the format
            .. ToBigEndian(2), // signed without a developer's certificate
            .. ToBigEndian(headerLength + identifier.Length + specialHashes.Length * HashLength), .. ToBigEndian(headerLength),
            .. ToBigEndian(specialHashes.Length), .. ToBigEndian(pages.Count), .. ToBigEndian(code.Length),
            HashLength, 2, 0, 12, // SHA-256 hashes, each of a page of 2^12 bytes
            .. new byte[16 + 8 + 8],
            .. ToBigEndian(0), .. ToBigEndian(textLength), .. ToBigEndian(0), .. ToBigEndian(Read(code, Header.FileKind) == Header.Program ? 1 : 0),
            .. identifier,
            .. specialHashes.Reverse().SelectMany(static hash => hash),
            .. pages.SelectMany(static page => SHA256.HashData(page)),
        ]);
    }

    /// <summary>Extends the last segment to the end of the file. In memory, a segment takes up whole pages.</summary>
    private static void SetFileEnd(byte[] image, int lastSegment, int fileLength)
    {
        var pageLength = Read(image, Header.Processor) == ArmProcessor ? 0x4000 : 0x1000;
        var length = fileLength - ReadLong(image, lastSegment + Segment.FileStart);
        WriteLong(image, lastSegment + Segment.MemoryLength, (length + pageLength - 1) / pageLength * pageLength);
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

    private static byte[] Blob(uint magic, byte[] content) => [.. ToBigEndian((int)magic), .. ToBigEndian(8 + content.Length), .. content];

    private static byte[] ToBigEndian(int number)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, number);
        return bytes;
    }

    private static int ReadBig(byte[] image, int offset) => BinaryPrimitives.ReadInt32BigEndian(image.AsSpan(offset));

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
