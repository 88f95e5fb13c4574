using Engine;

namespace OutGame.Analytics;

/// <summary>One sitting. A long stay in the background ends it, and the next one has another name.</summary>
public sealed class AnalyticsSession
{
    TimeSpan _start,
        _background;
    TimeSpan? _backgroundStart;

    public string Id { get; private set; } = "";
    public string AppVersion { get; private set; } = "";
    public string Platform { get; private set; } = "";
    public bool IsOpen { get; private set; }

    public void Begin(TimeSpan now)
    {
        Id = Guid.NewGuid().ToString("N")[..16];
        AppVersion = Application.Version;
        Platform =
            OperatingSystem.IsWindows() ? "windows"
            : OperatingSystem.IsMacOS() ? "macos"
            : "linux";
        IsOpen = true;
        _start = now;
        _backgroundStart = null;
        _background = default;
    }

    /// <summary>
    /// Called when the player leaves the window. False when he is away already, since a window that is minimised also
    /// loses the focus, and when the session is over, since the window is still there while the game closes.
    /// </summary>
    public bool Leave(TimeSpan now)
    {
        if (!IsOpen || _backgroundStart is not null)
            return false;
        _backgroundStart = now;
        return true;
    }

    /// <summary>How long he was away; null when he was not.</summary>
    public TimeSpan? Return(TimeSpan now)
    {
        TimeSpan? away = now - _backgroundStart;
        _background += away ?? default;
        _backgroundStart = null;
        return away;
    }

    /// <summary>How long it lasted, and how much of that he was away.</summary>
    public (TimeSpan Total, TimeSpan Background) End(TimeSpan now)
    {
        TimeSpan total = now - _start,
            background = _background + ((now - _backgroundStart) ?? default);
        IsOpen = false;
        return (total, background);
    }
}
