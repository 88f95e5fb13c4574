/*
 * Reads the finished sound files and checks them against rules for effects and for music:
 * loudness, clicks, length, loops and a file for each name in SfxId. Baked supplies the files
 * listed in an index. Two tests look at the sources in the content folder instead, where the
 * layers of a warning and the order of a track's sections are written down.
 */
using System.Runtime.InteropServices;
using System.Text.Json;
using Audio.BGM;
using Audio.SFX;
using Engine;
using Xunit;

/// <summary>Goes through all sounds there are, so a new one is tested the day it arrives.</summary>
public sealed class BakedSoundsTests
{
    [Fact]
    public void Every_effect_starts_and_ends_in_silence_and_is_not_cut_off_above()
    {
        foreach ((string name, _, byte[] file) in Baked("sounds", ".wav"))
        {
            // The samples begin after the 44 bytes of the WAV header and are read as 16-bit
            // numbers.
            ReadOnlySpan<short> samples = MemoryMarshal.Cast<byte, short>(file.AsSpan(44));
            // The samples are widened to int first, because Math.Abs throws for the lowest short,
            // -32768.
            int most = 0;
            foreach (short sample in samples)
                most = Math.Max(most, Math.Abs((int)sample));
            // The first 2 ms are a ramp: what is loud after its first few samples would click.
            Assert.True(
                Math.Abs((int)samples[0]) + Math.Abs((int)samples[^1]) < 30 && Math.Abs((int)samples[4]) < most / 10,
                $"{name} clicks."
            );
            // The upper limit stays clear of 32767, where a 16-bit sample would be cut off. The
            // lower one finds effects that are nearly silent.
            Assert.True(most is > 1000 and < 30000, $"{name} has its peak at {most}.");
            Assert.True(SoundClip.FromFile(name, file).Seconds < 4, $"{name} is too long for an effect.");
        }
    }

    [Fact]
    public void Every_effect_is_heard_from_a_small_speaker()
    {
        // The speakers of a laptop give hardly anything below 250 Hz.
        foreach ((string name, _, byte[] file) in Baked("sounds", ".wav"))
        {
            // How much the mean follows in each sample: what changes more slowly than 250 Hz, it takes away.
            const float Follow = 0.0322f;
            // Two filters in a row, each with a running mean of its own. One alone would let more
            // of the low tones through.
            float first = 0,
                second = 0;
            double whole = 0,
                left = 0;
            foreach (short sample in MemoryMarshal.Cast<byte, short>(file.AsSpan(44)))
            {
                first += (sample - first) * Follow;
                float once = sample - first;
                second += (once - second) * Follow;
                float twice = once - second;
                // The squares add up to the energy before and after filtering. An effect that
                // consists of nothing but a deep rumble keeps less than a tenth and fails.
                whole += (double)sample * sample;
                left += (double)twice * twice;
            }
            Assert.True(left > whole / 10, $"Of {name} only {left / whole:P0} is left.");
        }
    }

    /// <summary>
    /// The comparison goes one way: a sound file without a name in SfxId is allowed. None stands
    /// for no sound and needs no file.
    /// </summary>
    [Fact]
    public void Every_effect_that_the_game_can_name_has_its_sound() =>
        Assert.Empty(
            Enum.GetNames<SfxId>()
                .Except(Baked("sounds", ".wav").Select(sound => sound.Name))
                .Except([nameof(SfxId.None)])
        );

    /// <summary>Among blows and cries a player knows this warning again, whoever is about to strike.</summary>
    [Fact]
    public void Every_foe_warns_at_once_with_the_same_tones()
    {
        string folder = Path.Combine(ContentFolder.Find(), "sounds", "enemies");
        // The parser refuses comments unless it is told to skip them.
        var commented = new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip };
        foreach (string file in Directory.EnumerateFiles(folder, "*.json"))
        {
            using JsonDocument family = JsonDocument.Parse(File.ReadAllText(file), commented);
            // A family without this warning has nothing to compare and is passed over.
            if (!family.RootElement.GetProperty("sounds").TryGetProperty("skillCharge", out JsonElement warning))
                continue;
            // One layer is enough, but it must use the shared part "beware" and have no "at" that
            // would set its time. Other layers may be added freely.
            Assert.True(
                warning
                    .GetProperty("layers")
                    .EnumerateArray()
                    .Any(static layer =>
                        layer.TryGetProperty("use", out JsonElement part)
                        && part.GetString() == "beware"
                        && !layer.TryGetProperty("at", out _)
                    ),
                $"{Path.GetFileName(file)} warns in tones of its own."
            );
        }
    }

    [Fact]
    public void Every_track_is_a_loop_of_whole_bars_at_its_tempo()
    {
        foreach ((string name, JsonElement track, byte[] file) in Baked("music", ".ogg"))
        {
            SoundClip clip = SoundClip.FromFile(name, file);
            // At tempo 120 with four beats to the bar, 64 seconds make 128 beats and so 32 bars.
            double bars =
                clip.Seconds
                * track.GetProperty("tempo").GetDouble()
                / 60
                / track.GetProperty("beatsPerBar").GetInt32();
            // The distance to the nearest whole bar is turned into frames, as Frames / bars is the
            // length of one bar. Rounding may cost less than two frames; more would be a break in
            // the beat at each repetition.
            Assert.True(Math.Abs(bars - Math.Round(bars)) * clip.Frames / bars < 2, $"{name} has {bars} bars.");
            Assert.InRange(clip.Seconds, 60, 90);
        }
    }

    /// <summary>Some fights last as long as six rounds of their track.</summary>
    [Theory, InlineData(BgmState.StageCombat), InlineData(BgmState.StageBoss)]
    public void The_track_of_a_stage_has_no_section_twice(BgmState state)
    {
        using var driver = GameDriver.Start();
        BgmCatalogAsset catalog = driver.Find<SoundManager>().bgmCatalog;
        foreach (StageType stage in Enum.GetValues<StageType>())
        {
            // Not each stage has a track of its own for this state.
            if (catalog.GetEntry(state, new(RoomType.Combat, stage)).clip is not { } track)
                continue;
            // The section order stands only in the source of the track, not in the baked file. A
            // source without such a line makes First throw, and the test fails.
            string order = File.ReadLines(Path.Combine(ContentFolder.Find(), $"{track.Name}.track"))
                .First(line => line.StartsWith("order", StringComparison.Ordinal));
            // A2 or A+2 is A on other instruments, or higher.
            string[] sections = [.. order.Split(' ')[1..].Select(word => word.TrimEnd([.. "+0123456789"]))];
            Assert.Equal(sections.Distinct(), sections);
        }
    }

    /// <summary>
    /// The files are read one by one while the caller loops. The index is closed when the loop
    /// ends, so an Entry must not be used after that.
    /// </summary>
    static IEnumerable<(string Name, JsonElement Entry, byte[] File)> Baked(string kind, string ending)
    {
        string folder = Path.Combine(PictureBook.FindFolder(), kind);
        using JsonDocument index = JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, "index.json")));
        // With an empty index the loops of the callers would have nothing to check and would pass.
        Assert.NotEmpty(index.RootElement.EnumerateObject());
        foreach (JsonProperty entry in index.RootElement.EnumerateObject())
            yield return (entry.Name, entry.Value, File.ReadAllBytes(Path.Combine(folder, entry.Name + ending)));
    }
}
