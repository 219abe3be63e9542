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
        int[] sizes = [16, 24, 32, 48, 64, 256];
        var pictures = Array.ConvertAll(sizes, Png);
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        const int headerLength = 6, entryLength = 16;
        const short icon = 1, colorPlanes = 1, bitsPerPixel = 32;
        writer.Write((short)0);
        writer.Write(icon);
        writer.Write((short)sizes.Length);
        var offset = headerLength + entryLength * sizes.Length;
        for (var i = 0; i < sizes.Length; i++)
        {
            // Width and height. The format stores 256 as 0.
            writer.Write([(byte)sizes[i], (byte)sizes[i], 0, 0]);
            writer.Write(colorPlanes);
            writer.Write(bitsPerPixel);
            writer.Write(pictures[i].Length);
            writer.Write(offset);
            offset += pictures[i].Length;
        }
        foreach (var picture in pictures) writer.Write(picture);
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
