/*
 * Writes channels of samples as uncompressed PCM: all sizes are computed first, so header and
 * samples go out in one pass without seeking.
 */
using System.Text;

/// <summary>Sound files with whole numbers of 16 bits. Samples lie between -1 and 1.</summary>
static class WavFile
{
    public static void Write(Stream file, params float[][] channels)
    {
        // The first channel sets the length: a shorter one after it would throw, a longer one lose
        // its end.
        int frames = channels[0].Length,
            size = frames * channels.Length * 2;
        using var writer = new BinaryWriter(file, Encoding.Latin1, leaveOpen: true);
        writer.Write("RIFF"u8);
        // Counts only the bytes after this number: 36 of header, then the samples.
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)channels.Length);
        writer.Write(Synthesiser.Rate);
        writer.Write(Synthesiser.Rate * channels.Length * 2);
        writer.Write((short)(channels.Length * 2));
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(size);
        for (int i = 0; i < frames; i++)
            foreach (float[] channel in channels)
                writer.Write((short)MathF.Round(channel[i] * short.MaxValue));
    }
}
