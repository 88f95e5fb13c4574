using OggVorbisEncoder;

/// <summary>A loop in an Ogg Vorbis file.</summary>
static class PackedLoop
{
    const float Quality = 0.5f;

    /// <summary>How much the encoder swallows at the start, and how much at most it wants to see ahead.</summary>
    const int Before = 1024,
        After = 8192;

    const int Piece = 1024;

    /// <summary>
    /// The encoder hears the end before the beginning and the beginning after the end, or it would guess what lies
    /// beyond them and the seam would click.
    /// </summary>
    public static void Write(Stream file, params float[][] channels)
    {
        int frames = channels[0].Length;
        float[][] wound =
        [
            .. channels.Select(channel =>
                Enumerable.Range(-Before, Before + frames + After).Select(i => channel[(i + frames) % frames]).ToArray()
            ),
        ];
        VorbisInfo info = VorbisInfo.InitVariableBitRate(channels.Length, Synthesiser.Rate, Quality);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        WritePages(all: true);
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
                WritePages(all: isOver);
            }
        }

        void WritePages(bool all)
        {
            while (stream.PageOut(out OggPage page, all))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}
