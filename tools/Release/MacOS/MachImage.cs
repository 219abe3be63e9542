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
    private const uint Magic = 0xFEEDFACF, MagicOfSeveral = 0xCAFEBABE;
    private const uint Segment = 0x19, Signature = 0x1D;
    private const int HeadLength = 32, CommandLength = 16, SignedPage = 4096, HashLength = 32;
    private const int ArmProcessor = 0x0100000C, IntelProcessor = 0x01000007;

    public static bool Is(ReadOnlySpan<byte> content) => content.Length > HeadLength && BinaryPrimitives.ReadUInt32LittleEndian(content) == Magic;

    /// <summary>Returns only the code for the player's processor, because some libraries contain code for several.</summary>
    public static byte[] Pick(byte[] content, string system)
    {
        if (content.Length < HeadLength || BinaryPrimitives.ReadUInt32BigEndian(content) != MagicOfSeveral) return content;
        var wanted = system.EndsWith("arm64", StringComparison.Ordinal) ? ArmProcessor : IntelProcessor;
        for (var i = 0; i < ReadBig(content, 4); i++)
        {
            var entry = 8 + 20 * i;
            if (ReadBig(content, entry) == wanted) return content.AsSpan(ReadBig(content, entry + 8), ReadBig(content, entry + 12)).ToArray();
        }
        throw new InvalidDataException($"[MachImage] A library contains no code for {system}");
    }

    /// <summary>Returns the same image with a new signature.</summary>
    /// <param name="name">The name by which the system identifies the image.</param>
    /// <param name="info">The application's Info.plist, if this is its main program.</param>
    /// <param name="seal">The list of the application's other files, if this is its main program.</param>
    public static byte[] Sign(byte[] image, string name, byte[]? info = null, byte[]? seal = null)
    {
        var commands = FindCommands(image).ToList();
        var text = commands.First(command => command.Kind == Segment && IsSegment(image, command.Place, "__TEXT")).Place;
        var end = commands.First(command => command.Kind == Segment && IsSegment(image, command.Place, "__LINKEDIT")).Place;
        var signature = commands.Find(static command => command.Kind == Signature).Place;

        // The signature is always at the end of a file. The new one replaces the old one.
        var limit = signature > 0 ? Read(image, signature + 8) : (image.Length + 15) & ~15;
        var requirements = Blob(0xFADE0C01, Big(0));
        byte[][] parts = [info == null ? new byte[HashLength] : SHA256.HashData(info), SHA256.HashData(requirements)];
        if (seal != null) parts = [.. parts, SHA256.HashData(seal)];
        var names = Encoding.UTF8.GetBytes($"{name}\0");
        var pages = (limit + SignedPage - 1) / SignedPage;
        const int directoryHead = 88;
        var directoryLength = directoryHead + names.Length + (parts.Length + pages) * HashLength;
        const int indexLength = 12 + 3 * 8;
        var length = indexLength + directoryLength + requirements.Length + 8;

        var signed = new byte[limit + length];
        image.AsSpan(0, Math.Min(limit, image.Length)).CopyTo(signed);
        if (signature == 0) signature = AddCommand(signed, commands);
        Write(signed, signature, (int)Signature, CommandLength, limit, length);
        var endStart = BinaryPrimitives.ReadInt64LittleEndian(image.AsSpan(end + 40));
        var endLength = signed.Length - endStart;
        var page = Read(image, 4) == ArmProcessor ? 0x4000 : 0x1000;
        BinaryPrimitives.WriteInt64LittleEndian(signed.AsSpan(end + 32), (endLength + page - 1) / page * page);
        BinaryPrimitives.WriteInt64LittleEndian(signed.AsSpan(end + 48), endLength);

        var isProgram = Read(image, 12) == 2;
        var textLength = (int)BinaryPrimitives.ReadInt64LittleEndian(image.AsSpan(text + 48));
        var directory = Blob(0xFADE0C02,
        [
            .. Big(0x20400), // the version of the format
            .. Big(2), // signed without a developer's certificate
            .. Big(directoryHead + names.Length + parts.Length * HashLength), .. Big(directoryHead), .. Big(parts.Length), .. Big(pages), .. Big(limit),
            HashLength, 2, 0, 12, // SHA-256 hashes, each of a page of 2^12 bytes
            .. new byte[16 + 8 + 8],
            .. Big(0), .. Big(textLength), .. Big(0), .. Big(isProgram ? 1 : 0),
            .. names,
            .. parts.Reverse().SelectMany(static hash => hash),
            .. Enumerable.Range(0, pages).SelectMany(i => SHA256.HashData(signed.AsSpan(i * SignedPage, Math.Min(SignedPage, limit - i * SignedPage)))),
        ]);
        Blob(0xFADE0CC0,
        [
            .. Big(3),
            .. Big(0), .. Big(indexLength),
            .. Big(2), .. Big(indexLength + directory.Length),
            .. Big(0x10000), .. Big(indexLength + directory.Length + requirements.Length),
            .. directory, .. requirements, .. Blob(0xFADE0B01, []),
        ]).CopyTo(signed, limit);
        return signed;
    }

    private static IEnumerable<(uint Kind, int Place)> FindCommands(byte[] image)
    {
        var place = HeadLength;
        for (var i = 0; i < Read(image, 16); i++)
        {
            yield return ((uint)Read(image, place), place);
            place += Read(image, place + 4);
        }
    }

    private static bool IsSegment(byte[] image, int place, string name) => image.AsSpan(place + 8, 16).TrimEnd((byte)0).SequenceEqual(Encoding.ASCII.GetBytes(name));

    /// <summary>Adds the command for a signature in the space that linkers leave between the commands and the code.</summary>
    private static int AddCommand(byte[] image, List<(uint Kind, int Place)> commands)
    {
        var place = HeadLength + Read(image, 20);
        var code = commands.Where(static command => command.Kind == Segment)
            .SelectMany(command => Enumerable.Range(0, Read(image, command.Place + 64)).Select(i => Read(image, command.Place + 72 + 80 * i + 48)))
            .Where(static start => start > 0)
            .Min();
        if (place + CommandLength > code) throw new InvalidDataException("[MachImage] A library has no room for a signature");
        Write(image, 16, commands.Count + 1, Read(image, 20) + CommandLength);
        return place;
    }

    private static byte[] Blob(uint magic, byte[] content) => [.. Big((int)magic), .. Big(8 + content.Length), .. content];

    private static byte[] Big(int number)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, number);
        return bytes;
    }

    private static int ReadBig(byte[] image, int place) => BinaryPrimitives.ReadInt32BigEndian(image.AsSpan(place));

    private static int Read(byte[] image, int place) => BinaryPrimitives.ReadInt32LittleEndian(image.AsSpan(place));

    private static void Write(byte[] image, int place, params ReadOnlySpan<int> numbers)
    {
        foreach (var number in numbers)
        {
            BinaryPrimitives.WriteInt32LittleEndian(image.AsSpan(place), number);
            place += 4;
        }
    }
}
