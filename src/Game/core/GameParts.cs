using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// What a game stands on. The desktop gives it a window, a disk and a sound card; tests give it stand-ins.
/// </summary>
public sealed class GameParts
{
    public required ISurface Surface { get; init; }
    public required IDesktop Desktop { get; init; }
    public required IFiles Files { get; init; }
    public required Content Content { get; init; }
    public required PictureBook Pictures { get; init; }
    public required Fonts Fonts { get; init; }
    public required SoundMixer Sound { get; init; }
    public required SoundBook Sounds { get; init; }

    /// <summary>Knows the way to any server, also to the one that comes with the game.</summary>
    public required HttpClient Http { get; init; }

    /// <summary>Null for the server that was chosen on this device, or the game's own if none was.</summary>
    public string? ServerAddress { get; init; }

    /// <summary>How this device is connected.</summary>
    public Func<NetworkReach> Network { get; init; } = static () => NetworkReach.LocalNetwork;

    /// <summary>Ends when the first request may go to a server.</summary>
    public Task NetworkOpens { get; init; } = Task.CompletedTask;

    public Input Input { get; init; } = new();
    public IChance Chance { get; init; } = new FreeChance();
    public TimeProvider? WallClock { get; init; }
    public ILog? Log { get; init; }

    /// <summary>The page on which players sign in with a login of their own; null where everybody is a guest.</summary>
    public ILoginPage? LoginPage { get; init; }

    /// <summary>
    /// Handed on when the game begins anew, together with what the disk has refused so far; null for a new one.
    /// </summary>
    public LocalSaveWriter? Save { get; init; }

    /// <summary>Handed on when the game begins anew; null for a new one.</summary>
    public AnalyticsJournal? Journal { get; init; }

    /// <summary>Handed on when the game begins anew: what the next game must know of a change of accounts.</summary>
    public AccountPassage Accounts { get; init; } = new();

    public bool IsDeveloper { get; init; }

    /// <summary>New players begin with the lessons. Otherwise everybody begins in the camp.</summary>
    public bool TeachesNewcomers { get; init; }

    /// <summary>
    /// Whether news open by themselves in the camp. Off for somebody who only wants to try something out.
    /// </summary>
    public bool TellsNews { get; init; }

    /// <summary>
    /// Such as "de-DE", or only "de". Null for the language that the player chose, or the system's if he chose none.
    /// </summary>
    public string? Language { get; init; }
}
