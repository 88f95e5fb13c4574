using Engine;

namespace OutGame.Auth;

/// <summary>Guards what is only for those who build the game.</summary>
public static class ReleaseChannelGate
{
    public static bool AllowDevOrAbove() => ReleaseChannelContext.Channel is "dev" or "internal";

    public static bool AllowChannel(string channel) => channel.Trim() == ReleaseChannelContext.Channel;

    /// <summary>The names in the list must match exactly.</summary>
    public static bool AllowAnyOf(params string[] allowedChannels) =>
        allowedChannels.Contains(ReleaseChannelContext.Channel);

    /// <summary>
    /// True with "--developer", and for accounts that the server has marked. The kind of build plays no part, since
    /// everybody who builds from source has one for debugging.
    /// </summary>
    public static bool AllowCheatMenu() => Game.Current.Application.IsDeveloper || AllowDevOrAbove();
}
