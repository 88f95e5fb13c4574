using Engine;

namespace OutGame.Backend;

/// <summary>
/// The address of the server's functions. Each request to it carries the proof of who is playing, so only an address
/// where nobody can listen in is used.
/// </summary>
public static class BackendEndpoints
{
    public const string PrefBaseUrl = "backend.functionsBaseUrl";

    /// <summary>
    /// Stands for the server that comes with the game. Its real port changes with each start, and only the connection
    /// knows it; whatever is stored for each server needs a name that stays the same.
    /// </summary>
    public const string BuiltIn = "http://game.localhost";

    /// <summary>The address in use, without a slash at the end.</summary>
    public static string FunctionsBaseUrl =>
        Safe(Game.Own<Override>().BaseUrl) ?? Safe(Game.Of<KeyValueStore>().GetText(PrefBaseUrl)) ?? BuiltIn;

    /// <summary>
    /// The player has chosen another server than the one in this game, so his account may be used on other machines
    /// too.
    /// </summary>
    public static bool IsElsewhere => FunctionsBaseUrl != BuiltIn;

    public static bool IsOnThisMachine => IsLocal(new Uri(FunctionsBaseUrl));

    public static string Url(string functionName) =>
        functionName.Length == 0 ? FunctionsBaseUrl : $"{FunctionsBaseUrl}/{functionName}";

    /// <summary>Uses this address instead of the stored one, until it is called with null.</summary>
    public static void SetRuntimeOverride(string? baseUrl) => Game.Own<Override>().BaseUrl = baseUrl;

    /// <summary>
    /// True for an address that is encrypted or on this machine. On any other way somebody could read who plays, and
    /// play in his name.
    /// </summary>
    public static bool IsSafe(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? url)
        && url is { UserInfo: "", Query: "", Fragment: "" }
        && IsPrivate(url);

    /// <summary>
    /// Reads a link to a page for the player's browser. Null if the link is broken or not safe to open.
    /// </summary>
    public static Uri? Page(string address) =>
        Uri.TryCreate(address.Trim(), UriKind.Absolute, out Uri? url) && url.UserInfo.Length == 0 && IsPrivate(url)
            ? url
            : null;

    static bool IsPrivate(Uri url) =>
        url.Scheme == Uri.UriSchemeHttps || (url.Scheme == Uri.UriSchemeHttp && IsLocal(url));

    static bool IsLocal(Uri url) => url.IsLoopback || url.Host.EndsWith(".localhost", StringComparison.Ordinal);

    static string? Safe(string? address)
    {
        if (string.IsNullOrEmpty(address))
            return null;
        if (IsSafe(address))
            return address.TrimEnd('/');
        if (Game.Own<Override>().Refused.Add(address))
            Log.Warning($"[backend] \"{address}\" is no safe address for a server and is not used");
        return null;
    }

    sealed class Override
    {
        public string? BaseUrl { get; set; }

        /// <summary>Unsafe addresses that were logged. Since each call checks them, each is logged only once.</summary>
        public HashSet<string> Refused { get; } = [];
    }
}
