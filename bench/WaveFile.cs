/*
 * Writes a 44-byte header, whose sizes follow from the number of samples, and then the samples, in
 * one forward pass.
 */
using Stagix;

namespace Bench;

/// <summary>Writes recordings as WAV files with one channel and 16 bits.</summary>
static class WaveFile
{
    public static void Write(string path, float[] samples)
    {
        const int bytesPerSample = sizeof(short);
        using var file = new BinaryWriter(File.Create(path));
        file.Write("RIFF"u8);
        // Counts the bytes after this field: 36 more of header plus the samples, so 100 samples
        // give 236.
        file.Write(36 + samples.Length * bytesPerSample);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)1);
        file.Write(Sound.SampleRate);
        file.Write(Sound.SampleRate * bytesPerSample);
        file.Write((short)bytesPerSample);
        file.Write((short)(8 * bytesPerSample));
        file.Write("data"u8);
        file.Write(samples.Length * bytesPerSample);
        // Scales -1 to 1 to 16 bits and drops the fraction, so 0.5 becomes 16383.
        foreach (var sample in samples) file.Write((short)(sample * short.MaxValue));
    }
}
