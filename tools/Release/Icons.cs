using System.Buffers.Binary;
using System.Text;
using SkiaSharp;
using Varnolo.Art;

namespace Release;

/// <summary>Creates the game's icon in the formats that operating systems read.</summary>
static class Icons
{
    public static byte[] Png(int size)
    {
        using var surface = SKSurface.Create(new SKImageInfo(size, size));
        GameIcon.Image.PaintOn(surface.Canvas, SKRect.Create(size, size));
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>Creates the icon for Windows: a table of the sizes, followed by the pictures.</summary>
    public static byte[] Ico()
    {
        (int Size, byte[] Picture)[] pictures = [.. new[] { 16, 24, 32, 48, 64, 256 }.Select(static size => (size, Png(size)))];
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write([0, 0, 1, 0, (byte)pictures.Length, 0]);
        var offset = 6 + 16 * pictures.Length;
        foreach (var (size, picture) in pictures)
        {
            // The format stores 256 as 0.
            writer.Write([(byte)size, (byte)size, 0, 0, 1, 0, 32, 0]);
            writer.Write(picture.Length);
            writer.Write(offset);
            offset += picture.Length;
        }
        foreach (var (_, picture) in pictures) writer.Write(picture);
        return file.ToArray();
    }

    /// <summary>Creates the icon for macOS: each picture follows a name that stands for its size.</summary>
    public static byte[] Icns()
    {
        byte[] pictures = [.. Chunk("ic07", Png(128)), .. Chunk("ic08", Png(256)), .. Chunk("ic09", Png(512)), .. Chunk("ic10", Png(1024))];
        return Chunk("icns", pictures);
    }

    private static byte[] Chunk(string name, byte[] content)
    {
        var length = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(length, 8 + content.Length);
        return [.. Encoding.ASCII.GetBytes(name), .. length, .. content];
    }
}
