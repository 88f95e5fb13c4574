using Engine;

namespace OutGame.Boot;

/// <summary>
/// Knows where the gate's document lies. An address that was set by hand comes first, then the configured one.
/// </summary>
public static class PublicStartupGateUrlResolver
{
    /// <summary>The name of the environment variable.</summary>
    public const string OverrideKey = "boot.publicStartupGateUrl";

    const string Ending = ".json",
        Prod = "-prod.json",
        Dev = "-dev.json",
        FileName = "/" + StartupGateDto.FileName + Ending;

    public enum ResolvedSource
    {
        None = 0,
        RuntimeOverride = 1,
        EnvironmentVariable = 2,
        Inspector = 3,
        LastResolved = 4,
    }

    static Known Addresses => Game.Own<Known>();

    /// <summary>A blank address ends the override.</summary>
    public static void Override(string? url) => Addresses.Override = url?.Trim() ?? "";

    public static string Resolve(string? configured, out ResolvedSource source)
    {
        Known known = Addresses;
        if (known.Override.Length > 0)
        {
            source = ResolvedSource.RuntimeOverride;
            return known.Override;
        }
        if (Environment.GetEnvironmentVariable(OverrideKey) is { } variable && !string.IsNullOrWhiteSpace(variable))
        {
            source = ResolvedSource.EnvironmentVariable;
            known.Override = variable.Trim();
            return known.Override;
        }
        source = string.IsNullOrWhiteSpace(configured) ? ResolvedSource.None : ResolvedSource.Inspector;
        return configured?.Trim() ?? "";
    }

    /// <summary>The whole address. The checks during play use it again.</summary>
    public static string ResolveWithEnvSuffix(string? configured, out ResolvedSource source)
    {
        string url = ApplyEnvSuffix(Resolve(configured, out source));
        RememberResolvedUrl(url);
        return url;
    }

    public static string ResolveLastKnownOrConfigured(out ResolvedSource source)
    {
        if (Addresses.LastResolved is not { Length: > 0 } last)
            return ResolveWithEnvSuffix(null, out source);
        source = ResolvedSource.LastResolved;
        return last;
    }

    public static void RememberResolvedUrl(string url)
    {
        if (!string.IsNullOrWhiteSpace(url))
            Addresses.LastResolved = url.Trim();
    }

    /// <summary>An address that doesn't name the file of a deployment gets the one for players.</summary>
    public static string ApplyEnvSuffix(string url)
    {
        if (string.IsNullOrWhiteSpace(url))
            return url;
        // The query stays behind the name of the file.
        string[] parts = url.Trim().Split('?', 2);
        string place = parts[0],
            query = parts.Length > 1 ? $"?{parts[1]}" : "";
        if (!EndsWith(Prod) && !EndsWith(Dev))
            place = EndsWith(Ending) ? place[..^Ending.Length] + Prod : place.TrimEnd('/') + FileName;
        return place + query;

        bool EndsWith(string ending) => place.EndsWith(ending, StringComparison.OrdinalIgnoreCase);
    }

    sealed class Known
    {
        public string Override { get; set; } = "";
        public string LastResolved { get; set; } = "";
    }
}
