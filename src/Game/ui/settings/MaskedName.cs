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

    static string Mask(string text) => text.Length <= 2 * Seen ? new('*', text.Length) : text[..Seen] + new string('*', text.Length - 2 * Seen) + text[^Seen..];
}
