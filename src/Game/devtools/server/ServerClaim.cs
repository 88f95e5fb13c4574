public enum ClaimState
{
    Open,
    UnderWay,
    Taken,
    OutOfReach,
}

/// <summary>Something that an account can take, as it was when the server was last asked.</summary>
/// <param name="Count">How many of the gift. If there are several gifts, the first one is meant.</param>
public sealed record ServerClaim(ItemIDType Gift, int Count, string Title, string About, ClaimState State, Action Take);
