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

    /// <summary>Colours are multiplied by whole numbers, because that is faster, and then shifted by this number of bits.</summary>
    private const int FactorBits = 8;

    /// <summary>The factor that leaves a colour component as it is.</summary>
    private const ushort Unchanged = 1 << FactorBits;

    /// <summary>An image with a tint. There is no copy yet in the first frame in which they are drawn together.</summary>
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
        private nuint _bytes;

        /// <summary>Ensures that there is memory for this number of bytes. Doesn't keep the old content.</summary>
        public void Reserve(nuint bytes)
        {
            if (bytes <= _bytes) return;
            NativeMemory.Free(Pixels);
            _bytes = bytes;
            Pixels = NativeMemory.Alloc(bytes);
        }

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
        _frame++;
        _usedBuffers = 0;
        if (_frame % FramesToForget != 0) return;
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
        var key = (image, (uint)tint);
        if (!_copies.TryGetValue(key, out var copy))
        {
            copy = new Copy { FirstFrame = _frame };
            _copies[key] = copy;
        }
        copy.LastFrame = _frame;
        if (copy.Image != null) return copy.Image;
        using var pixels = image.PeekPixels();
        if (pixels == null || pixels.BytesPerPixel != PaintedImages.BytesPerPixel) return null;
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
        if (_usedBuffers == _pixelBuffers.Count) _pixelBuffers.Add(new PixelBuffer());
        var pixelBuffer = _pixelBuffers[_usedBuffers];
        _usedBuffers++;
        pixelBuffer.Image?.Dispose();
        var bytes = (nuint)pixels.Info.BytesSize64;
        pixelBuffer.Reserve(bytes);
        Colour(pixels, tint, new Span<byte>(pixelBuffer.Pixels, (int)bytes));
        pixelBuffer.Image = SKImage.FromPixels(pixels.Info, (nint)pixelBuffer.Pixels, pixels.Info.RowBytes);
        return pixelBuffer.Image;
    }

    private static SKImage Paint(SKPixmap pixels, SKColor tint)
    {
        using var data = SKData.Create(pixels.Info.BytesSize64);
        Colour(pixels, tint, new Span<byte>((void*)data.Data, (int)data.Size));
        return SKImage.FromPixels(pixels.Info, data, pixels.Info.RowBytes);
    }

    /// <summary>Multiplies the components of every pixel by those of the tint, four pixels at a time. Transparency stays the same.</summary>
    private static void Colour(SKPixmap pixels, SKColor tint, Span<byte> target)
    {
        var (first, third) = pixels.ColorType == SKColorType.Bgra8888 ? (tint.Blue, tint.Red) : (tint.Red, tint.Blue);
        var pixelFactors = Vector64.Create(Factor(first), Factor(tint.Green), Factor(third), Unchanged);
        var factors = Vector128.Create(pixelFactors, pixelFactors);
        var source = (byte*)pixels.GetPixels();
        var sourceRowBytes = pixels.RowBytes;
        var rowBytes = pixels.Info.RowBytes;
        var height = pixels.Height;
        for (var y = 0; y < height; y++)
        {
            var from = new ReadOnlySpan<byte>(source + (nint)y * sourceRowBytes, rowBytes);
            var to = target.Slice(y * rowBytes, rowBytes);
            var i = 0;
            for (; i <= rowBytes - Vector128<byte>.Count; i += Vector128<byte>.Count)
            {
                var (low, high) = Vector128.Widen(Vector128.Create(from[i..]));
                Vector128.Narrow(low * factors >> FactorBits, high * factors >> FactorBits).CopyTo(to[i..]);
            }
            // The last pixels of a row don't fill a vector.
            for (; i < rowBytes; i++) to[i] = (byte)(from[i] * factors[i % PaintedImages.BytesPerPixel] >> FactorBits);
        }
    }

    /// <summary>Returns the factor for a component of the tint. Turns 255 into 256, so that white changes nothing.</summary>
    private static ushort Factor(byte component) => (ushort)(component < 128 ? component : component + 1);
}
