using NVorbis;

namespace Engine;

/// <summary>
/// A sound that sources can play. One made from an ogg file stays packed until a source wants it or it is prepared;
/// then it is unpacked beside the game, and long ones are forgotten again once nobody holds them.
/// </summary>
public sealed class SoundClip
{
    const double LongSeconds = 10;

    // A damaged file may claim any length, and memory is taken for all of it.
    const long LongestSeconds = 3600;

    readonly Lock _gate = new();
    readonly Lazy<Known> _file;
    readonly double? _seconds;

    // Short sounds stay unpacked for good. A long one is forgotten unless a voice still plays it, or it was prepared
    // and hasn't been played yet.
    SoundData? _kept,
        _prepared;
    readonly WeakReference<SoundData?> _lately = new(null);
    Task _unpacking = Task.CompletedTask;

    SoundClip(string name, Lazy<Known> file, double? seconds = null)
    {
        Name = name;
        _file = file;
        _seconds = seconds;
    }

    public string Name { get; }
    public int Frames => _file.Value.Frames;
    public int Channels => _file.Value.Channels;
    public int Rate => _file.Value.Rate;
    public double Seconds => _seconds is { } told && !_file.IsValueCreated ? told : Frames / (double)Rate;

    /// <summary>Samples from -1 to 1, left and right in turn when there are two channels.</summary>
    public static SoundClip FromSamples(string name, float[] samples, int channels = 1, int rate = SoundMixer.Rate) =>
        new(
            name,
            new(
                Check(
                    name,
                    new SoundFile(
                        samples.Length / channels,
                        channels,
                        rate,
                        Array.ConvertAll(samples, SoundData.ToWhole)
                    )
                )
            )
        );

    /// <summary>
    /// A wav or ogg file. Of an ogg only the length is read here, so hundreds of them don't hold up the start.
    /// </summary>
    /// <exception cref="InvalidDataException">It is neither, or it is damaged.</exception>
    public static SoundClip FromFile(string name, byte[] file) =>
        new(name, new(Check(name, SoundFile.Read(name, file), () => file)));

    /// <summary>
    /// The file is read when it is first wanted. One that can't be read is silent: a run is worth more than its sound.
    /// </summary>
    /// <param name="seconds">The length, if it is known already: asking for it then reads nothing.</param>
    public static SoundClip FromDisk(string name, string path, double? seconds = null) =>
        new(
            name,
            new Lazy<Known>(() =>
            {
                try
                {
                    // Of music only the head is kept: a long evening comes through dozens of tracks.
                    return Check(name, SoundFile.Read(name, File.ReadAllBytes(path)), () => File.ReadAllBytes(path));
                }
                catch (Exception problem)
                    when (problem is IOException or InvalidDataException or UnauthorizedAccessException)
                {
                    Log.Error($"[sound] \"{name}\" stays silent", problem);
                    return Check(name, new SoundFile(1, 1, SoundMixer.Rate, [0]));
                }
            }),
            seconds
        );

    /// <summary>
    /// Unpacks it beside the game. It can play as soon as the beginning is there; the task ends with the whole.
    /// </summary>
    public Task Prepare()
    {
        lock (_gate)
        {
            _prepared = Unpacked();
            return _unpacking;
        }
    }

    /// <summary>Reads the file now, if that hasn't happened yet.</summary>
    internal void Read() => _ = _file.Value;

    internal SoundData Open()
    {
        lock (_gate)
        {
            SoundData data = Unpacked();
            // From here on the voice that plays it keeps it in memory.
            _prepared = null;
            return data;
        }
    }

    /// <summary>The caller holds the gate.</summary>
    SoundData Unpacked()
    {
        _kept ??= _file.Value.Samples;
        return _kept ?? (_lately.TryGetTarget(out SoundData? lately) ? lately : StartUnpacking());
    }

    SoundData StartUnpacking()
    {
        var data = new SoundData(Frames, Channels);
        _lately.SetTarget(data);
        bool isLong = Seconds > LongSeconds;
        if (!isLong)
            _kept = data;
        // Minutes of music get a thread of their own, so that nothing else has to wait for them.
        _unpacking = Task.Factory.StartNew(
            () => Unpack(data),
            CancellationToken.None,
            isLong ? TaskCreationOptions.LongRunning : TaskCreationOptions.None,
            TaskScheduler.Default
        );
        return data;
    }

    /// <param name="packed">Gives the whole file again, if it is a packed one.</param>
    static Known Check(string name, in SoundFile file, Func<byte[]>? packed = null)
    {
        if (file.Frames < 1)
            throw new InvalidDataException($"Sound \"{name}\" has no samples.");
        if (file.Channels is not (1 or 2))
            throw new InvalidDataException(
                $"Sound \"{name}\" has {file.Channels} channels. Only 1 and 2 can be played."
            );
        if (file.Rate is < 8000 or > 192000)
            throw new InvalidDataException($"Sound \"{name}\" has {file.Rate} frames a second.");
        if (file.Frames > LongestSeconds * file.Rate)
            throw new InvalidDataException($"Sound \"{name}\" is longer than an hour.");
        int frames = (int)file.Frames;
        if (file.Samples is null)
            return new(frames, file.Channels, file.Rate, packed, Samples: null);
        var samples = new SoundData(frames, file.Channels);
        samples.Add(file.Samples.AsSpan(0, frames * file.Channels));
        return new(frames, file.Channels, file.Rate, Packed: null, samples);
    }

    void Unpack(SoundData data)
    {
        try
        {
            // Unpack is called for ogg files alone, and those have a packed form.
            using var reader = new VorbisReader(new MemoryStream(_file.Value.Packed!()));
            var samples = new float[4096 * Channels];
            while (!data.IsComplete)
            {
                int count = reader.ReadSamples(samples);
                if (count == 0)
                    throw new EndOfStreamException("it ends too early.");
                data.Add(samples.AsSpan(0, count));
            }
        }
        catch (Exception problem)
        {
            throw new InvalidDataException($"Sound \"{Name}\" is damaged: {problem.Message}", problem);
        }
        finally
        {
            // A damaged clip is silent to its end, or the game would wait for the sound for ever.
            if (!data.IsComplete)
                data.Close();
        }
    }

    /// <summary>What the file holds: samples, or a packed piece.</summary>
    sealed record Known(int Frames, int Channels, int Rate, Func<byte[]>? Packed, SoundData? Samples);
}
