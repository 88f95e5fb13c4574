using static SDL.SDL3;

/// <summary>The clock by which presses are stamped, so that the sound can tell what was heard at one.</summary>
sealed class WindowTime : TimeProvider
{
    public override long TimestampFrequency => 1_000_000_000;

    public override long GetTimestamp() => (long)SDL_GetTicksNS();
}
