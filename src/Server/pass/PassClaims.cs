namespace Server;

/// <summary>
/// Up to which level each pass was paid. Levels are paid in their order, so that one number tells it.
/// </summary>
sealed class PassClaims
{
    public Dictionary<string, PassClaim> passes = [];

    public static PassClaim Of(Account account, string pass)
    {
        Dictionary<string, PassClaim> passes = account.Get<PassClaims>().passes;
        if (!passes.TryGetValue(pass, out PassClaim? claim))
        {
            claim = new();
            passes.Add(pass, claim);
        }
        return claim;
    }
}

/// <summary>The highest level that was paid on each side, counted from 1, whatever the levels are called.</summary>
sealed class PassClaim
{
    public int left,
        right;
}
