using System.Diagnostics;
using Engine;
using SDL;
using Xunit;
using static SDL.SDL3;

/// <summary>SDL belongs to one thread: whatever uses it in this program takes turns.</summary>
[Collection("SDL")]
public sealed class SpeakerTests : IDisposable
{
    const double LongAfter = 100;
    static readonly TimeSpan _longest = TimeSpan.FromSeconds(20);

    readonly TestFolder _folder = new();

    public void Dispose()
    {
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
        _folder.Dispose();
    }

    [Fact]
    public void A_device_that_comes_while_the_game_is_played_is_heard()
    {
        var mixer = new SoundMixer(new WindowTime());
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "none"u8);
        using var speaker = new Speaker(mixer, static problem => Assert.Fail($"{problem}"));
        AwaitSound(mixer);
        string heard = _folder["heard"];
        // This device writes what would be heard into a file.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "disk"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, heard);
        speaker.Look(0);
        Assert.Null(SDL_GetCurrentAudioDriver());
        Assert.True(SpinWait.SpinUntil(IsHeard, _longest));
        AwaitSound(mixer);

        bool IsHeard()
        {
            speaker.Look(LongAfter);
            return new FileInfo(heard) is { Exists: true, Length: > 0 };
        }
    }

    /// <summary>A sound server may take half a minute to answer, and the hero is in a fight.</summary>
    [Fact]
    public void A_device_that_takes_long_to_open_holds_up_no_step()
    {
        const double LongestMilliseconds = 100;
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Pipes have no place in folders there.");
        // Whoever opens it to write waits until somebody reads.
        string pipe = _folder["pipe"];
        using (Process make = Process.Start("mkfifo", [pipe]))
            make.WaitForExit();
        double shortest = double.PositiveInfinity;
        // A busy machine can hold up any of them.
        for (int tries = 0; tries < 5 && shortest > LongestMilliseconds; tries++)
        {
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "none"u8);
            using var speaker = new Speaker(new SoundMixer(new WindowTime()), static problem =>
                Assert.Fail($"{problem}")
            );
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "disk"u8);
            SDL_SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, pipe);
            long begun = Stopwatch.GetTimestamp();
            speaker.Look(LongAfter);
            shortest = Math.Min(shortest, Stopwatch.GetElapsedTime(begun).TotalMilliseconds);
            using FileStream reader = File.OpenRead(pipe);
            Assert.NotEqual(-1, reader.ReadByte());
        }
        Assert.InRange(shortest, 0, LongestMilliseconds);
    }

    static void AwaitSound(SoundMixer mixer)
    {
        double before = mixer.FilledSeconds;
        Assert.True(SpinWait.SpinUntil(() => mixer.FilledSeconds > before + 0.05, _longest));
    }
}
