using Engine;

/// <summary>Tells who writes. The first one that fits is stuck on a letter.</summary>
public sealed class MailStamp : Component
{
    /// <summary>
    /// The beginnings of the names of letters that the stamp fits, with spaces between them. Empty for all letters.
    /// </summary>
    public string of = "";

    public bool Fits(string letter)
    {
        foreach (Range name in of.AsSpan().Split(' '))
            if (letter.AsSpan().StartsWith(of.AsSpan()[name]))
                return true;
        return false;
    }
}
