using System.Text;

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
    public static string OfLogin(string name)
    {
        Rune[] letters = [.. name.Trim().EnumerateRunes()];
        return letters.Length is > 0 and <= 2 * Seen ? letters[0] + new string('*', letters.Length - 1) : Of(name);
    }

    static string Mask(string text)
    {
        // Some signs are two characters in a string, and half of one can't be read.
        Rune[] letters = [.. text.EnumerateRunes()];
        int hidden = letters.Length - 2 * Seen;
        return hidden <= 0
            ? new('*', letters.Length)
            : string.Concat(letters[..Seen]) + new string('*', hidden) + string.Concat(letters[^Seen..]);
    }
}
