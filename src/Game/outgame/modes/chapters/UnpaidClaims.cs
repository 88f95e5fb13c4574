using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Claims for what a mode pays in its chapters. This device keeps each one before it is sent, and until the server has
/// paid it: whoever was cut off gets his reward when the same claim is sent again. Messages of the queue would serve
/// less well: the chapter waits for the answer, and a run that has gone on replaces its own claim.
/// </summary>
abstract class UnpaidClaims<TClaim, TAnswer>
    where TClaim : class
    where TAnswer : class
{
    /// <summary>Serves only callers who wait at the same time.</summary>
    readonly ReadCache<TAnswer?> _sent = new(TimeSpan.Zero);

    /// <summary>The oldest claim comes first.</summary>
    public List<TClaim> Of(string chapter) => Read(KeyOf(AuthRuntimeContext.Uid, chapter));

    /// <summary>Keeps a claim without sending it.</summary>
    public void Keep(string chapter, TClaim claim)
    {
        List<TClaim> unpaid = Of(chapter);
        // A run that has gone on claims more than before, by the same id.
        if (unpaid.FindIndex(one => IdOf(one) == IdOf(claim)) is >= 0 and var known)
            unpaid[known] = claim;
        else
            unpaid.Add(claim);
        Store(chapter, unpaid);
    }

    /// <summary>Drops a claim that was paid, or that doesn't count after all.</summary>
    public void Forget(string chapter, TClaim claim) =>
        Store(chapter, Of(chapter).FindAll(one => IdOf(one) != IdOf(claim)));

    /// <summary>Whoever sends the very same claim meanwhile gets the same answer.</summary>
    /// <returns>Null without an answer.</returns>
    public Task<TAnswer?> Claim(string chapter, TClaim claim)
    {
        Keep(chapter, claim);
        return _sent.GetAsync(
            Game.Own<WireJson>().Write(claim),
            () => Send(chapter, claim),
            forceRefresh: false,
            CancellationToken.None
        );
    }

    /// <summary>Sends the claims again that aren't paid yet.</summary>
    /// <returns>The last answer.</returns>
    public async Task<TAnswer?> ClaimAgain(string chapter)
    {
        TAnswer? answer = null;
        foreach (TClaim claim in Of(chapter))
            if (!MayGrow(claim))
                answer = await Claim(chapter, claim);
        return answer;
    }

    /// <summary>Where this device keeps the claims of a chapter. It may be the same place for all.</summary>
    protected abstract string KeyOf(string uid, string chapter);

    protected abstract List<TClaim> Read(string key);

    /// <summary>The record in which the claims are stored.</summary>
    protected abstract object Pack(List<TClaim> claims);

    protected abstract string IdOf(TClaim claim);

    /// <summary>
    /// Its run isn't over and can claim more. All of that is claimed together, so that its result can tell of it.
    /// </summary>
    protected virtual bool MayGrow(TClaim claim) => false;

    protected abstract Task<TAnswer> Ask(TClaim claim);

    /// <summary>Takes over how far the player came.</summary>
    /// <returns>What was paid; null when the answer doesn't belong to the claim.</returns>
    protected abstract List<RoutedRewardEntryDto>? Take(TAnswer answer, TClaim claim);

    async Task<TAnswer?> Send(string chapter, TClaim claim)
    {
        ServerAnswer<TAnswer> said = await BackendClient.Ask(Ask(claim));
        if (said.Granted is not { } answer)
        {
            RewardSettlement.RecoverLater(RewardSettlement.Domain.Owed);
            return said.Said;
        }
        if (Take(answer, claim) is not { } paid)
            return null;
        Forget(chapter, claim);
        if (paid.Count > 0)
            UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("reading the purse");
        return answer;
    }

    void Store(string chapter, List<TClaim> claims)
    {
        // Nobody is signed in.
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        string key = KeyOf(uid, chapter);
        if (claims.Count > 0)
            StoredJson.Write(key, Pack(claims));
        else
            StoredJson.Delete(key);
    }
}
