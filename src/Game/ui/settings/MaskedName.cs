using System.Text;

/// <summary>Hides most of a login's name behind stars, since others may see the player's screen.</summary>
public static class MaskedName
{
    const int Seen = 2;

    /// <summary>Of a mail address, the part from the @ on stays readable.</summary>
    public static string Of(string name)
    {
        name = name.Trim();
        int at = name.IndexOf('@');
        return at > 0 && at < name.Length - 1 ? Mask(name[..at]) + name[at..] : Mask(name);
    }

    /// <summary>
    /// Keeps the first letter of a short name, which would otherwise be only stars: the player should recognise his
    /// login.
    /// </summary>
    public static string OfLogin(string name)
    {
        Rune[] letters = [.. name.Trim().EnumerateRunes()];
        return letters.Length is > 0 and <= 2 * Seen ? letters[0] + new string('*', letters.Length - 1) : Of(name);
    }

    static string Mask(string text)
    {
        // Some letters take two characters of a string, and must not be cut in half.
        Rune[] letters = [.. text.EnumerateRunes()];
        int hidden = letters.Length - 2 * Seen;
        return hidden <= 0
            ? new('*', letters.Length)
            : string.Concat(letters[..Seen]) + new string('*', hidden) + string.Concat(letters[^Seen..]);
    }
}
