using Engine;

namespace OutGame.Auth;

/// <summary>What is only for those who build the game.</summary>
public static class ReleaseChannelGate
{
    public static bool AllowDevOrAbove() => ReleaseChannelContext.Channel is "dev" or "internal";

    public static bool AllowChannel(string channel) =>
        channel.Trim() is { Length: > 0 } named && named == ReleaseChannelContext.Channel;

    /// <summary>Each as it is written in the list.</summary>
    public static bool AllowAnyOf(params string[] allowedChannels) =>
        allowedChannels.Contains(ReleaseChannelContext.Channel);

    /// <summary>
    /// With "--developer", and for accounts that the server has marked. The kind of build plays no part: whoever builds
    /// from source has one for debugging.
    /// </summary>
    public static bool AllowCheatMenu() => Game.Current.Application.IsDeveloper || AllowDevOrAbove();
}
