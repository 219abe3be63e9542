using Stagix;

namespace Bench;

/// <summary>Writes recordings as WAV files with one channel and 16 bits.</summary>
static class WaveFile
{
    public static void Write(string path, float[] samples)
    {
        const int bytes = sizeof(short);
        using var file = new BinaryWriter(File.Create(path));
        file.Write("RIFF"u8);
        file.Write(36 + samples.Length * bytes);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)1);
        file.Write(Sound.SampleRate);
        file.Write(Sound.SampleRate * bytes);
        file.Write((short)bytes);
        file.Write((short)(8 * bytes));
        file.Write("data"u8);
        file.Write(samples.Length * bytes);
        foreach (var sample in samples) file.Write((short)(sample * short.MaxValue));
    }
}
