using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// For whom the account is meant: "live" for players, "qa", "dev" and "internal" for those who build the game. Only the
/// server says so.
/// </summary>
public static class ReleaseChannelContext
{
    const string DefaultChannel = "live";

    /// <summary>Raised when the channel changes, and when it is first known.</summary>
    public static event Action OnChannelChanged
    {
        add => Game.Own<State>().Changed += value;
        remove => Game.Own<State>().Changed -= value;
    }

    public static string Channel => Game.Own<State>().Channel;

    /// <summary>True when the server has told the channel, and it wasn't only assumed.</summary>
    public static bool IsLoaded => Game.Own<State>().IsLoaded;

    /// <summary>
    /// True once the channel is decided: the server has told it, or players' own was assumed without an answer.
    /// </summary>
    public static bool IsResolved => Game.Own<State>().IsResolved;

    public static string Normalize(string? channel) =>
        channel?.Trim() is ("qa" or "dev" or "internal") and var known ? known : DefaultChannel;

    public static void ApplyFromDto(OpsProfileDto? dto)
    {
        if (dto is null)
            ResolveWithDefaultAfterLoadFailure();
        else
            Set(dto.isExpired ? DefaultChannel : Normalize(dto.releaseChannel), isLoaded: true, isResolved: true);
    }

    public static void ResolveWithDefaultAfterLoadFailure() => Set(DefaultChannel, isLoaded: false, isResolved: true);

    /// <summary>Forgets the channel, as it also happens when another account plays from now on.</summary>
    public static void Clear() => Set(DefaultChannel, isLoaded: false, isResolved: false);

    static void Set(string channel, bool isLoaded, bool isResolved)
    {
        State state = Game.Own<State>();
        bool isFirst = isResolved && !state.IsResolved;
        bool isNews = isFirst || channel != state.Channel;
        state.Channel = channel;
        state.IsLoaded = isLoaded;
        state.IsResolved = isResolved;
        if (isNews)
            state.Changed.Tell("channel");
    }

    sealed class State : IForgetsAccount
    {
        public string Channel { get; set; } = DefaultChannel;
        public bool IsLoaded { get; set; }
        public bool IsResolved { get; set; }
        public Action? Changed { get; set; }

        public void ForgetAccount() => Clear();
    }
}
