using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Release;

/// <summary>
/// A program or library of macOS, which runs none without a signature. One without a name, as here, lists hashes of what
/// it covers: it tells whether something is whole, not whose it is.
/// </summary>
static class MachImage
{
    private const uint Magic = 0xFEEDFACF, MagicOfSeveral = 0xCAFEBABE;
    private const uint Segment = 0x19, Signature = 0x1D;
    private const int HeadLength = 32, CommandLength = 16, SignedPage = 4096, HashLength = 32;
    private const int ArmProcessor = 0x0100000C, IntelProcessor = 0x01000007;

    public static bool Is(ReadOnlySpan<byte> content) => content.Length > HeadLength && BinaryPrimitives.ReadUInt32LittleEndian(content) == Magic;

    /// <summary>Some libraries hold the code of several processors. A player needs that of his.</summary>
    public static byte[] Pick(byte[] content, string system)
    {
        if (content.Length < HeadLength || BinaryPrimitives.ReadUInt32BigEndian(content) != MagicOfSeveral) return content;
        var wanted = system.EndsWith("arm64", StringComparison.Ordinal) ? ArmProcessor : IntelProcessor;
        for (var i = 0; i < ReadBig(content, 4); i++)
        {
            var entry = 8 + 20 * i;
            if (ReadBig(content, entry) == wanted) return content.AsSpan(ReadBig(content, entry + 8), ReadBig(content, entry + 12)).ToArray();
        }
        throw new InvalidDataException($"[MachImage] A library has nothing for {system}");
    }

    /// <summary>The same image, signed anew.</summary>
    /// <param name="name">By which the system knows it.</param>
    /// <param name="info">What an application tells of itself, if this is its program.</param>
    /// <param name="seal">The list of the application's other files.</param>
    public static byte[] Sign(byte[] image, string name, byte[]? info = null, byte[]? seal = null)
    {
        var commands = FindCommands(image).ToList();
        var text = commands.First(command => command.Kind == Segment && IsSegment(image, command.Place, "__TEXT")).Place;
        var end = commands.First(command => command.Kind == Segment && IsSegment(image, command.Place, "__LINKEDIT")).Place;
        var signature = commands.Find(static command => command.Kind == Signature).Place;

        // A signature is the last thing in a file. The new one takes the old one's place.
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
            .. Big(0x20400), // the version of this list
            .. Big(2), // signed by nobody
            .. Big(directoryHead + names.Length + parts.Length * HashLength), .. Big(directoryHead), .. Big(parts.Length), .. Big(pages), .. Big(limit),
            HashLength, 2, 0, 12, // SHA-256, of pages of 2 to the power of 12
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

    /// <summary>Linkers leave some room between the commands and the code.</summary>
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
