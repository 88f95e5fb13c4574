using Engine;

/// <summary>A stamp that shows who has sent a letter. Each letter gets the first stamp that fits.</summary>
public sealed class MailStamp : Component
{
    /// <summary>
    /// The stamp fits letters whose id begins with one of these, which are separated by spaces. Empty for all letters.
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
