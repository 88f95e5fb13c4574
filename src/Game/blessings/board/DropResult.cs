/// <summary>What becomes of a blessing that is let go.</summary>
public enum DropResult
{
    /// <summary>The blessing was dropped beside all slots, and goes back to where it was.</summary>
    Home,
    Laid,

    /// <summary>The blessing can't lie there. It goes back to where it was, and shakes its head.</summary>
    Refused,
}
