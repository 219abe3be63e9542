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
    private const uint SegmentCommand = 0x19, SignatureCommand = 0x1D;
    private const int HeaderLength = 32, CommandLength = 16, SignedPageLength = 4096, HashLength = 32;
    private const int ArmProcessor = 0x0100000C, IntelProcessor = 0x01000007;

    public static bool Is(ReadOnlySpan<byte> content) => content.Length > HeaderLength && BinaryPrimitives.ReadUInt32LittleEndian(content) == Magic;

    /// <summary>Returns only the code for the player's processor, because some libraries contain code for several.</summary>
    public static byte[] SelectProcessor(byte[] content, string system)
    {
        if (content.Length < HeaderLength || BinaryPrimitives.ReadUInt32BigEndian(content) != UniversalMagic) return content;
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
        var textSegment = commands.First(command => command.Kind == SegmentCommand && IsSegment(image, command.Offset, "__TEXT")).Offset;
        var linkSegment = commands.First(command => command.Kind == SegmentCommand && IsSegment(image, command.Offset, "__LINKEDIT")).Offset;
        var signatureCommand = commands.Find(static command => command.Kind == SignatureCommand).Offset;

        // The signature is always at the end of a file. The new one replaces the old one.
        var codeLength = signatureCommand > 0 ? Read(image, signatureCommand + 8) : (image.Length + 15) & ~15;
        var requirements = Blob(0xFADE0C01, ToBigEndian(0));
        byte[][] specialHashes = [info == null ? new byte[HashLength] : SHA256.HashData(info), SHA256.HashData(requirements)];
        if (seal != null) specialHashes = [.. specialHashes, SHA256.HashData(seal)];
        var identifier = Encoding.UTF8.GetBytes($"{name}\0");
        var pages = (codeLength + SignedPageLength - 1) / SignedPageLength;
        const int directoryHeaderLength = 88;
        var directoryLength = directoryHeaderLength + identifier.Length + (specialHashes.Length + pages) * HashLength;
        const int indexLength = 12 + 3 * 8;
        var signatureLength = indexLength + directoryLength + requirements.Length + 8;

        var signed = new byte[codeLength + signatureLength];
        image.AsSpan(0, Math.Min(codeLength, image.Length)).CopyTo(signed);
        if (signatureCommand == 0) signatureCommand = AddCommand(signed, commands, name);
        Write(signed, signatureCommand, (int)SignatureCommand, CommandLength, codeLength, signatureLength);
        var linkStart = BinaryPrimitives.ReadInt64LittleEndian(image.AsSpan(linkSegment + 40));
        var linkLength = signed.Length - linkStart;
        var pageLength = Read(image, 4) == ArmProcessor ? 0x4000 : 0x1000;
        BinaryPrimitives.WriteInt64LittleEndian(signed.AsSpan(linkSegment + 32), (linkLength + pageLength - 1) / pageLength * pageLength);
        BinaryPrimitives.WriteInt64LittleEndian(signed.AsSpan(linkSegment + 48), linkLength);

        var isProgram = Read(image, 12) == 2;
        var textLength = (int)BinaryPrimitives.ReadInt64LittleEndian(image.AsSpan(textSegment + 48));
        var directory = Blob(0xFADE0C02,
        [
            .. ToBigEndian(0x20400), // the version of the format
            .. ToBigEndian(2), // signed without a developer's certificate
            .. ToBigEndian(directoryHeaderLength + identifier.Length + specialHashes.Length * HashLength), .. ToBigEndian(directoryHeaderLength),
            .. ToBigEndian(specialHashes.Length), .. ToBigEndian(pages), .. ToBigEndian(codeLength),
            HashLength, 2, 0, 12, // SHA-256 hashes, each of a page of 2^12 bytes
            .. new byte[16 + 8 + 8],
            .. ToBigEndian(0), .. ToBigEndian(textLength), .. ToBigEndian(0), .. ToBigEndian(isProgram ? 1 : 0),
            .. identifier,
            .. specialHashes.Reverse().SelectMany(static hash => hash),
            .. Enumerable.Range(0, pages).Select(static page => page * SignedPageLength)
                .SelectMany(start => SHA256.HashData(signed.AsSpan(start, Math.Min(SignedPageLength, codeLength - start)))),
        ]);
        Blob(0xFADE0CC0,
        [
            .. ToBigEndian(3),
            .. ToBigEndian(0), .. ToBigEndian(indexLength),
            .. ToBigEndian(2), .. ToBigEndian(indexLength + directory.Length),
            .. ToBigEndian(0x10000), .. ToBigEndian(indexLength + directory.Length + requirements.Length),
            .. directory, .. requirements, .. Blob(0xFADE0B01, []),
        ]).CopyTo(signed, codeLength);
        return signed;
    }

    private static IEnumerable<(uint Kind, int Offset)> FindCommands(byte[] image)
    {
        var offset = HeaderLength;
        for (var i = 0; i < Read(image, 16); i++)
        {
            yield return ((uint)Read(image, offset), offset);
            offset += Read(image, offset + 4);
        }
    }

    private static bool IsSegment(byte[] image, int offset, string name) =>
        image.AsSpan(offset + 8, 16).TrimEnd((byte)0).SequenceEqual(Encoding.ASCII.GetBytes(name));

    /// <summary>Adds the command for a signature in the space that linkers leave between the commands and the code.</summary>
    private static int AddCommand(byte[] image, List<(uint Kind, int Offset)> commands, string name)
    {
        var offset = HeaderLength + Read(image, 20);
        var codeStart = commands.Where(static command => command.Kind == SegmentCommand)
            .SelectMany(command => Enumerable.Range(0, Read(image, command.Offset + 64)).Select(i => Read(image, command.Offset + 72 + 80 * i + 48)))
            .Where(static start => start > 0)
            .Min();
        if (offset + CommandLength > codeStart) throw new InvalidDataException($"[MachImage] {name} has no space for a signature");
        Write(image, 16, commands.Count + 1, Read(image, 20) + CommandLength);
        return offset;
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

    private static void Write(byte[] image, int offset, params ReadOnlySpan<int> numbers)
    {
        foreach (var number in numbers)
        {
            BinaryPrimitives.WriteInt32LittleEndian(image.AsSpan(offset), number);
            offset += 4;
        }
    }
}
