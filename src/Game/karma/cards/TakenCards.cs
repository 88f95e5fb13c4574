using Engine;

/// <summary>
/// The karma cards that work on the hero of this run. A gain works through its record, a curse through a copy of its own, and each
/// takes back under its own name what it has changed.
/// </summary>
public sealed class TakenCards(KarmaManager karma)
{
    readonly List<(KarmaCardEffect Effect, Player Hero)> _working = [];
    readonly Dictionary<KarmaCardEffect, KarmaCardSaveData> _curses = [];

    /// <summary>0.1 for a tenth more.</summary>
    public float KarmaBonus
    {
        get
        {
            float sum = 0;
            foreach ((KarmaCardEffect effect, _) in _working) sum += effect.GetKarmaAcquisitionBonusFraction();
            return sum;
        }
    }

    /// <summary>Only runs have them: not the camp, and not the karma shop on the way there.</summary>
    public static bool AreAllowed => SaveLoadDataManager.Instance is { CurrentStage: not (StageType.None or StageType.Camp) }
        && GameManager.Instance is not { CurrentState: GameManager.GameState.Camp or GameManager.GameState.KarmaShop };

    static List<KarmaCardSaveData>? Saved => SaveLoadDataManager.Instance?.Runtime.acquiredKarmaCards;

    public bool HasGain(string effectId) => Saved?.Exists(card => card.positiveId == effectId) == true;

    /// <summary>However much changes in it, hero and enemies are counted anew only once, at its end.</summary>
    public void ChangeAsOne(Player? hero, Action change) => karma.Enemies.ChangeAsOne(() =>
    {
        AttributeSystem? stats = hero?.AttributeSystem;
        stats?.BeginBatchUpdate();
        try { change(); }
        finally { stats?.EndBatchUpdate(); }
    });

    /// <summary>A hero that was made anew gets what the run has won.</summary>
    public void Restore(Player hero) => ChangeAsOne(hero, () =>
    {
        CleanUp();
        if (!AreAllowed) return;
        foreach (KarmaCardSaveData card in Saved?.ToArray() ?? [])
            // One broken card must not take the others with it.
            try
            {
                if (card.HasActiveNegative && karma.GetEffectById(card.negativeId) is KarmaNegativeEffect { ReapplyOnRespawn: true } curse) Strike(curse, card, hero, isNew: false);
                if (karma.GetEffectById(card.positiveId) is { ReapplyOnRespawn: true } gain)
                {
                    gain.Reapply(hero);
                    _working.Add((gain, hero));
                }
            }
            catch (Exception problem) { Log.Error($"[karma] the card {card.positiveId} was not restored", problem); }
    });

    /// <summary>The end of all cards: of the run, or of the hero that had them.</summary>
    public void CleanUp() => karma.Enemies.ChangeAsOne(() =>
    {
        foreach ((KarmaCardEffect effect, Player hero) in _working.ToArray()) End(effect, hero);
        _working.Clear();
        _curses.Clear();
        karma.Enemies.Clear();
        karma.PlayerProjectileSpeedMultiplier = 1;
    });

    /// <summary>Floors were left behind; some curses are over with that.</summary>
    public void Advance(int fromFloor, int toFloor)
    {
        if (fromFloor >= toFloor || Saved is not { } cards) return;
        bool hasChanged = false;
        foreach (KarmaCardSaveData card in cards) hasChanged |= card.AdvanceNegativeFloor(fromFloor, toFloor);
        if (!hasChanged) return;
        ChangeAsOne(GameManager.Instance?.ActivePlayer, () =>
        {
            foreach ((KarmaCardEffect curse, KarmaCardSaveData card) in _curses.ToArray())
                if (!card.HasActiveNegative) Lift(curse);
        });
        karma.NotifyNegativeProgressChanged();
    }

    /// <summary>A curse strikes the hero.</summary>
    /// <param name="isNew">Not for one that has struck before, and comes back with the hero.</param>
    void Strike(KarmaNegativeEffect curse, KarmaCardSaveData card, Player hero, bool isNew)
    {
        KarmaNegativeEffect own = curse.Copy();
        try
        {
            if (isNew) own.Apply(hero);
            else own.Reapply(hero);
        }
        catch
        {
            End(own, hero);
            throw;
        }
        _curses[own] = card;
        _working.Add((own, hero));
    }

    void Lift(KarmaCardEffect curse)
    {
        foreach ((KarmaCardEffect effect, Player hero) in _working.FindAll(one => one.Effect == curse)) End(effect, hero);
        _working.RemoveAll(one => one.Effect == curse);
        _curses.Remove(curse);
    }

    static void End(KarmaCardEffect effect, Player hero)
    {
        try { effect.CleanUp(hero); }
        catch (Exception problem) { Log.Error($"[karma] {effect} did not end as it should", problem); }
    }
}
