using Engine;
using SDL;
using Xunit;
using static SDL.SDL3;

/// <summary>SDL belongs to one thread: whatever uses it in this program takes turns.</summary>
[Collection("SDL")]
public sealed class SpeakerTests : IDisposable
{
    const double LongAfter = 100;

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
        speaker.Look(LongAfter);
        AwaitSound(mixer);
        Assert.NotEqual(0, new FileInfo(heard).Length);
    }

    static void AwaitSound(SoundMixer mixer)
    {
        double before = mixer.FilledSeconds;
        Assert.True(SpinWait.SpinUntil(() => mixer.FilledSeconds > before + 0.05, TimeSpan.FromSeconds(20)));
    }
}
