using Engine;

namespace OutGame.Backend;

/// <summary>
/// Knows the address of the server's functions. It must be safe, since the player proves there who he is.
/// </summary>
public static class BackendEndpoints
{
    public const string PrefBaseUrl = "backend.functionsBaseUrl";

    /// <summary>
    /// The server that comes with the game. Its port is another one at each start, which only the connection knows:
    /// what is stored for an address needs one that stays.
    /// </summary>
    public const string BuiltIn = "http://game.localhost";

    /// <summary>No slash at its end.</summary>
    public static string FunctionsBaseUrl =>
        Safe(Game.Own<Override>().BaseUrl) ?? Safe(Game.Of<KeyValueStore>().GetText(PrefBaseUrl)) ?? BuiltIn;

    /// <summary>
    /// The player has chosen another server than the one in this game, so his account may be used on other machines
    /// too.
    /// </summary>
    public static bool IsElsewhere => FunctionsBaseUrl != BuiltIn;

    public static bool IsOnThisMachine => IsLocal(new Uri(FunctionsBaseUrl));

    public static string Url(string functionName) =>
        string.IsNullOrEmpty(functionName) ? FunctionsBaseUrl : $"{FunctionsBaseUrl}/{functionName}";

    /// <summary>Takes the place of the setting until it is called with null.</summary>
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
    /// A page that a document names, for the player's browser; null when it is none that may be opened.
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

        /// <summary>Addresses that the log has told of. They are looked at with every call.</summary>
        public HashSet<string> Refused { get; } = [];
    }
}
