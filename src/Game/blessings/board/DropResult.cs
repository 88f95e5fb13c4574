/// <summary>What becomes of a blessing that is let go.</summary>
public enum DropResult
{
    /// <summary>The blessing goes back to where it was, since it was let go beside everything.</summary>
    Home,
    Laid,

    /// <summary>The blessing goes back, and shakes its head.</summary>
    Refused,
}
