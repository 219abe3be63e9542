using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Caches tinted copies of images, because the canvas takes several times as long to tint an image as to copy it. A copy is kept for as long as the image is
/// shown with the same tint.
/// </summary>
internal sealed unsafe class TintCache : IDisposable
{
    private const int FramesToForget = 90;

    private sealed class Copy
    {
        public SKImage? Image;
        public int FirstFrame, LastFrame;
    }

    /// <summary>Memory for a copy that is only needed during one frame.</summary>
    private sealed class PixelBuffer
    {
        public SKImage? Image;
        public void* Pixels;
        public nuint Bytes;

        public void Free()
        {
            Image?.Dispose();
            NativeMemory.Free(Pixels);
        }
    }

    private readonly Dictionary<(SKImage Image, uint Tint), Copy> _copies = [];
    private readonly List<PixelBuffer> _pixelBuffers = [];
    private int _frame, _usedBuffers;

    public void BeginFrame()
    {
        _usedBuffers = 0;
        if (++_frame % FramesToForget != 0) return;
        FreeBuffers();
        foreach (var (key, copy) in _copies)
        {
            if (_frame - copy.LastFrame < FramesToForget) continue;
            copy.Image?.Dispose();
            _copies.Remove(key);
        }
    }

    /// <summary>Returns the tinted image, which is valid until the next frame begins, or null if its pixels can't be read.</summary>
    public SKImage? Find(SKImage image, SKColor tint)
    {
        if (!_copies.TryGetValue((image, (uint)tint), out var copy))
        {
            copy = new() { FirstFrame = _frame };
            _copies[(image, (uint)tint)] = copy;
        }
        copy.LastFrame = _frame;
        if (copy.Image != null) return copy.Image;
        using var pixels = image.PeekPixels();
        if (pixels == null || pixels.BytesPerPixel != 4) return null;
        // Use a temporary copy at first, because the tint may already change in the next frame.
        if (copy.FirstFrame == _frame) return PaintTemporary(pixels, tint);
        copy.Image = Paint(pixels, tint);
        return copy.Image;
    }

    public void Dispose()
    {
        foreach (var copy in _copies.Values) copy.Image?.Dispose();
        _copies.Clear();
        FreeBuffers();
    }

    private void FreeBuffers()
    {
        foreach (var pixelBuffer in _pixelBuffers) pixelBuffer.Free();
        _pixelBuffers.Clear();
    }

    private SKImage PaintTemporary(SKPixmap pixels, SKColor tint)
    {
        if (_usedBuffers == _pixelBuffers.Count) _pixelBuffers.Add(new());
        var pixelBuffer = _pixelBuffers[_usedBuffers++];
        pixelBuffer.Image?.Dispose();
        var bytes = (nuint)pixels.Info.BytesSize64;
        if (bytes > pixelBuffer.Bytes)
        {
            NativeMemory.Free(pixelBuffer.Pixels);
            pixelBuffer.Bytes = bytes;
            pixelBuffer.Pixels = NativeMemory.Alloc(bytes);
        }
        Colour(pixels, tint, new(pixelBuffer.Pixels, (int)bytes));
        return pixelBuffer.Image = SKImage.FromPixels(pixels.Info, (nint)pixelBuffer.Pixels, pixels.Info.RowBytes);
    }

    private static SKImage Paint(SKPixmap pixels, SKColor tint)
    {
        using var data = SKData.Create(pixels.Info.BytesSize64);
        Colour(pixels, tint, new((void*)data.Data, (int)data.Size));
        return SKImage.FromPixels(pixels.Info, data, pixels.Info.RowBytes);
    }

    /// <summary>Multiplies the components of every pixel by those of the tint, four pixels at a time.</summary>
    private static void Colour(SKPixmap pixels, SKColor tint, Span<byte> target)
    {
        var (first, third) = pixels.ColorType == SKColorType.Bgra8888 ? (tint.Blue, tint.Red) : (tint.Red, tint.Blue);
        var factors = Vector128.Create(Factor(first), Factor(tint.Green), Factor(third), 256, Factor(first), Factor(tint.Green), Factor(third), 256);
        var rowBytes = pixels.Info.RowBytes;
        var source = (byte*)pixels.GetPixels();
        for (var y = 0; y < pixels.Height; y++, source += pixels.RowBytes)
        {
            var from = new ReadOnlySpan<byte>(source, rowBytes);
            var to = target.Slice(y * rowBytes, rowBytes);
            var i = 0;
            for (; i <= rowBytes - 16; i += 16)
            {
                var (low, high) = Vector128.Widen(Vector128.Create(from[i..]));
                Vector128.Narrow(low * factors >> 8, high * factors >> 8).CopyTo(to[i..]);
            }
            for (; i < rowBytes; i++) to[i] = (byte)(from[i] * factors[i & 3] >> 8);
        }
    }

    // Turns 255 into 256, so that white changes nothing.
    private static ushort Factor(byte part) => (ushort)(part + (part >> 7));
}
