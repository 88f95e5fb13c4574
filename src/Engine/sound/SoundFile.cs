using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>What the head of a sound file tells. A wav is short and read at once, an ogg is left packed.</summary>
readonly record struct SoundFile(long Frames, int Channels, int Rate, short[]? Samples)
{
    // Where a page of an ogg file says how many frames there are up to its end, and how many lengths stand between its
    // head and its content, one byte each.
    const int PageFrames = 6,
        PageLengths = 26;

    // Where the first content of a vorbis sound tells its format.
    const int VorbisChannels = 11,
        VorbisRate = 12;

    public static SoundFile Read(string name, byte[] file)
    {
        try
        {
            if (Starts(file, "OggS"))
                return ReadOgg(file);
            if (Starts(file, "RIFF"))
                return ReadWav(file);
        }
        // The first comes from a piece that ends too early, the second from a single byte that is missing.
        catch (Exception problem) when (problem is ArgumentOutOfRangeException or IndexOutOfRangeException)
        {
            throw new InvalidDataException($"Sound \"{name}\" is cut off.");
        }
        catch (InvalidDataException problem)
        {
            throw new InvalidDataException($"Sound \"{name}\": {problem.Message}");
        }
        throw new InvalidDataException($"Sound \"{name}\" is neither wav nor ogg.");
    }

    static SoundFile ReadOgg(byte[] packed)
    {
        ReadOnlySpan<byte> file = packed;
        // The first page holds the format. The last one tells how many frames there are up to its end.
        ReadOnlySpan<byte> first = file[(PageLengths + 1 + file[PageLengths])..];
        if (!Starts(first, "\u0001vorbis"))
            throw new InvalidDataException("the ogg file holds no vorbis sound.");
        long frames = BinaryPrimitives.ReadInt64LittleEndian(file[(file.LastIndexOf("OggS"u8) + PageFrames)..][..8]);
        return new SoundFile(
            frames,
            first[VorbisChannels],
            BinaryPrimitives.ReadInt32LittleEndian(first[VorbisRate..][..4]),
            Samples: null
        );
    }

    static SoundFile ReadWav(ReadOnlySpan<byte> file)
    {
        int format = 0,
            channels = 0,
            rate = 0,
            bits = 0;
        for (ReadOnlySpan<byte> rest = file[12..]; ; )
        {
            int size = BinaryPrimitives.ReadInt32LittleEndian(rest[4..][..4]);
            ReadOnlySpan<byte> part = rest[8..][..size];
            if (Starts(rest, "fmt "))
            {
                format = BinaryPrimitives.ReadUInt16LittleEndian(part[..2]);
                channels = BinaryPrimitives.ReadUInt16LittleEndian(part[2..][..2]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(part[4..][..4]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(part[14..][..2]);
            }
            if (Starts(rest, "data"))
            {
                if (format != 1 || bits != 16 || channels < 1)
                    throw new InvalidDataException("only wav files with whole numbers of 16 bits can be read.");
                int frames = size / 2 / channels;
                return new SoundFile(
                    frames,
                    channels,
                    rate,
                    MemoryMarshal.Cast<byte, short>(part)[..(frames * channels)].ToArray()
                );
            }
            // Parts begin at even places.
            rest = rest[(8 + size + size % 2)..];
        }
    }

    static bool Starts(ReadOnlySpan<byte> file, string mark) =>
        file.Length >= mark.Length && Encoding.Latin1.GetString(file[..mark.Length]) == mark;
}
