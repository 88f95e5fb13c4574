namespace Server;

/// <summary>
/// Up to which level the rewards of each pass were taken. They are taken in order, so one number for each side is
/// enough.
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

/// <summary>
/// The highest level whose reward was taken on each side, counted from 1 whatever number the game shows for it.
/// </summary>
sealed class PassClaim
{
    public int left,
        right;
}
