/// <summary>A login as somebody may see it who looks over the player's shoulder.</summary>
public static class MaskedName
{
    const int Seen = 2;

    /// <summary>The part behind the @ of an address stays.</summary>
    public static string Of(string name)
    {
        name = name.Trim();
        int at = name.IndexOf('@');
        return at > 0 && at < name.Length - 1 ? Mask(name[..at]) + name[at..] : Mask(name);
    }

    /// <summary>A short name would be stars alone, and he is to see which of his logins it is.</summary>
    public static string OfLogin(string name) =>
        name.Trim() is { Length: > 0 and <= 2 * Seen } brief
            ? brief[..1] + new string('*', brief.Length - 1)
            : Of(name);

    static string Mask(string text) =>
        text.Length <= 2 * Seen
            ? new('*', text.Length)
            : text[..Seen] + new string('*', text.Length - 2 * Seen) + text[^Seen..];
}
