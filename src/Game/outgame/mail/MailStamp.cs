using Engine;

/// <summary>Tells who writes. The first one that fits is stuck on a letter.</summary>
public sealed class MailStamp : Component
{
    /// <summary>How the names of the letters begin that it fits, with spaces between. Empty for all letters.</summary>
    public string of = "";

    public bool Fits(string letter)
    {
        foreach (Range name in of.AsSpan().Split(' '))
            if (letter.AsSpan().StartsWith(of.AsSpan()[name]))
                return true;
        return false;
    }
}
