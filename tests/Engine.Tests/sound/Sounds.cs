using Engine;
using OggVorbisEncoder;

/// <summary>Made sounds, and what came out of the mixer.</summary>
static class Sounds
{
    /// <summary>All samples alike, so that what comes out is the volume itself.</summary>
    public static SoundClip Flat(float level = 0.5f, double seconds = 1) =>
        SoundClip.FromSamples("flat", Enumerable.Repeat(level, (int)(seconds * SoundMixer.Rate)).ToArray());

    public static float[] Sine(double hertz, int frames, float level = 0.5f) =>
        [.. Enumerable.Range(0, frames).Select(i => level * (float)Math.Sin(i * hertz * Math.Tau / SoundMixer.Rate))];

    public static SoundSource Source(this SoundMixer mixer, SoundClip clip) =>
        new(mixer, SoundGroup.Effects) { Clip = clip };

    /// <summary>The left side of the next frames, pulled in pieces as odd as a device's.</summary>
    public static float[] Left(this SoundMixer mixer, int frames)
    {
        var left = new List<float>(frames);
        while (left.Count < frames)
        {
            int piece = Math.Min(frames - left.Count, 331);
            var samples = new float[piece * 2];
            mixer.Fill(samples);
            for (int i = 0; i < samples.Length; i += 2)
                left.Add(samples[i]);
        }
        return [.. left];
    }

    public static float LargestStep(this IReadOnlyList<float> samples) =>
        Enumerable.Range(1, samples.Count - 1).Max(i => Math.Abs(samples[i] - samples[i - 1]));

    public static double Strength(this IEnumerable<float> samples) =>
        Math.Sqrt(samples.Average(sample => (double)sample * sample));

    /// <summary>
    /// A loop, packed. The encoder hears the end before the beginning and the beginning after the end, or it would
    /// guess what lies beyond them and the seam would click.
    /// </summary>
    public static byte[] Ogg(params float[][] channels)
    {
        // How much the encoder swallows at the start, and how much at most it wants to see ahead.
        const int Before = 1024,
            After = 8192;
        const int Piece = 1024;
        int frames = channels[0].Length;
        float[][] wound =
        [
            .. channels.Select(channel =>
                Enumerable.Range(-Before, Before + frames + After).Select(i => channel[(i + frames) % frames]).ToArray()
            ),
        ];
        VorbisInfo info = VorbisInfo.InitVariableBitRate(channels.Length, SoundMixer.Rate, 0.5f);
        var stream = new OggStream(1);
        var file = new MemoryStream();
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        Write(true);
        ProcessingState state = ProcessingState.Create(info);
        bool isOver = false;
        for (int at = 0; !isOver; at += Piece)
        {
            state.WriteData(wound, Piece, at);
            while (!isOver && state.PacketOut(out OggPacket packet))
            {
                isOver = packet.GranulePosition >= frames;
                // The last packet says where the loop ends, and players leave out what lies behind.
                stream.PacketIn(isOver ? new OggPacket(packet.PacketData, true, frames, packet.PacketNumber) : packet);
                Write(isOver);
            }
        }
        return file.ToArray();

        void Write(bool all)
        {
            while (stream.PageOut(out OggPage page, all))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}
