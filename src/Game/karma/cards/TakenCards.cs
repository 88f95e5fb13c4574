using Engine;

/// <summary>
/// The karma cards that work on the hero of this run. Each works through a copy of its record, and takes back under
/// its own name what it has changed.
/// </summary>
public sealed class TakenCards(KarmaManager karma)
{
    readonly List<(KarmaCardEffect Effect, Player Hero)> _working = [];
    readonly Dictionary<KarmaCardEffect, KarmaCardSaveData> _curses = [];
    Routine? _relief;

    /// <summary>How many curses forbid the hero his skill.</summary>
    public int SkillBlocks { get; set; }

    /// <summary>How much more karma the hero earns for his cards: 0.1 for a tenth more.</summary>
    public float KarmaBonus => _working.Sum(static one => one.Effect.GetKarmaAcquisitionBonusFraction());

    /// <summary>Cards work only in runs: not in the camp, nor in the karma shop on the way there.</summary>
    public static bool AreAllowed =>
        SaveLoadDataManager.Instance.CurrentStage is not (StageType.None or StageType.Camp)
        && !StageManager.Instance.IsInCampMode;

    static List<KarmaCardSaveData> Saved => SaveLoadDataManager.Instance.Runtime.acquiredKarmaCards;

    /// <summary>The ids of all gains that the run has.</summary>
    public HashSet<string> Gains =>
        [.. Saved.Select(card => card.positiveId).OfType<string>().Where(id => id.Length > 0)];

    /// <summary>The ids of all curses that aren't over yet.</summary>
    public HashSet<string> Curses =>
        [.. Saved.Where(card => card.HasActiveNegative).Select(card => card.negativeId).OfType<string>()];

    /// <summary>The cards of one kind that work now.</summary>
    public IEnumerable<T> Working<T>()
        where T : KarmaCardEffect => _working.Select(one => one.Effect).OfType<T>();

    /// <summary>Gives the gain for the run, and the curse for some floors. False when nothing has changed.</summary>
    /// <param name="durationFloors">0 for without end.</param>
    public bool Take(KarmaPositiveEffect gain, KarmaNegativeEffect price, int grade, int durationFloors)
    {
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!AreAllowed || Gains.Contains(gain.EffectId))
        {
            Log.Warning(
                $"[karma] {gain} was not taken: {(AreAllowed ? "the hero has it already" : "there is no run")}"
            );
            return false;
        }
        var card = new KarmaCardSaveData
        {
            positiveId = gain.EffectId,
            negativeId = price.EffectId,
            grade = grade,
            negativePurified = gain.LiftsCurses,
            negativeDurationFloors = durationFloors,
            negativeLastProgressFloor = KarmaManager.ProgressFloorOf(save.Progress.currentFloorInStage),
        };
        if (!Work(hero, card, gain, price))
            return false;
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        return true;
    }

    /// <summary>Gives one half of a card, for as long as the run lasts. False when nothing has changed.</summary>
    public bool Give(KarmaCardEffect effect, Player hero)
    {
        if (!AreAllowed || (effect is KarmaPositiveEffect ? Gains : Curses).Contains(effect.EffectId))
            return false;
        var gain = effect as KarmaPositiveEffect;
        return Work(
            hero,
            new()
            {
                positiveId = gain?.EffectId,
                negativeId = gain is null ? effect.EffectId : null,
                grade = effect.Grade,
            },
            gain,
            effect as KarmaNegativeEffect
        );
    }

    /// <summary>Gives a gain. One that the hero has already begins anew, unless it works only once.</summary>
    public bool GiveAgain(KarmaPositiveEffect effect, Player hero)
    {
        if (!AreAllowed || !Gains.Contains(effect.EffectId))
            return Give(effect, hero);
        if (!effect.ReapplyOnRespawn)
            return false;
        ChangeAsOne(hero, () =>
        {
            foreach (
                KarmaPositiveEffect known in Working<KarmaPositiveEffect>()
                    .Where(one => one.EffectId == effect.EffectId)
                    .ToArray()
            )
                Lift(known);
            WorkAgain(effect, hero);
        });
        return true;
    }

    /// <summary>
    /// Counts the stats of hero and enemies only once, at its end, however much the given call changes.
    /// </summary>
    public void ChangeAsOne(Player? hero, Action change) =>
        karma.Enemies.ChangeAsOne(() =>
        {
            AttributeSystem? stats = hero?.AttributeSystem;
            stats?.BeginBatchUpdate();
            try
            {
                change();
            }
            finally
            {
                stats?.EndBatchUpdate();
            }
        });

    /// <summary>Gives a hero who was made anew the cards that the run has taken.</summary>
    public void Restore(Player hero) => ChangeAsOne(hero, () =>
        {
            CleanUp();
            if (!AreAllowed)
                return;
            foreach (KarmaCardSaveData card in Saved.ToArray())
                // One broken card must not take the others with it.
                try
                {
                    if (
                        card.HasActiveNegative
                        && karma.GetEffectById(card.negativeId) is KarmaNegativeEffect { ReapplyOnRespawn: true } curse
                    )
                        Strike(curse, card, hero, isNew: false);
                    if (karma.GetEffectById(card.positiveId) is { ReapplyOnRespawn: true } gain)
                        WorkAgain(gain, hero);
                }
                catch (Exception problem)
                {
                    Log.Error($"[karma] the card {card.positiveId} was not restored", problem);
                }
        });

    /// <summary>Ends all cards, with the run or with the hero who had them.</summary>
    public void CleanUp() =>
        karma.Enemies.ChangeAsOne(() =>
        {
            foreach ((KarmaCardEffect effect, Player hero) in _working.ToArray())
                End(effect, hero);
            _working.Clear();
            _curses.Clear();
            karma.Enemies.Clear();
            karma.Chance.Reset();
            (karma.PlayerProjectileSpeedMultiplier, SkillBlocks) = (1, 0);
            KarmaDirectionalEnforceRunner.StopEnforcement();
            KarmaRuntimeModifiers.Reset();
        });

    /// <summary>Counts the floors that were left behind, and ends the curses that lasted until there.</summary>
    public void Advance(int fromFloor, int toFloor)
    {
        bool hasChanged = false;
        foreach (KarmaCardSaveData card in Saved)
            hasChanged |= card.AdvanceNegativeFloor(fromFloor, toFloor);
        if (hasChanged)
            LiftWhatIsOver(GameManager.Instance.ActivePlayer);
    }

    /// <summary>Ends all curses of the run.</summary>
    public void Purify(Player hero)
    {
        foreach (KarmaCardSaveData card in Saved)
            card.negativePurified = true;
        LiftWhatIsOver(hero);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>Some curses make all enemies of a floor elites.</summary>
    public bool ForcesElitesOn(int progressFloor)
    {
        foreach (KarmaCardSaveData card in Saved)
            if (
                card.IsNegativeActiveAtFloor(progressFloor)
                && karma.GetEffectById(card.negativeId) is KarmaNegativeEffect { ForcesElites: true }
            )
                return true;
        return false;
    }

    /// <summary>Lets the whole card work, or nothing of it when a part fails.</summary>
    bool Work(Player hero, KarmaCardSaveData card, KarmaPositiveEffect? gain, KarmaNegativeEffect? price)
    {
        bool isDone = false;
        KarmaCardEffect? own = gain?.Copy();
        ChangeAsOne(hero, () =>
        {
            try
            {
                if (price is not null && card.HasActiveNegative)
                    Strike(price, card, hero, isNew: true);
                if (own is not null)
                {
                    _working.Add((own, hero));
                    karma.Chance.During(own, () => own.Apply(hero));
                }
                Saved.Add(card);
                SaveLoadDataManager.Instance.Player1.acquiredKarmaCards.Add(card);
                isDone = true;
            }
            catch (Exception problem)
            {
                if (own is not null)
                    Lift(own);
                foreach (KarmaCardEffect curse in _curses.Keys.Where(curse => _curses[curse] == card).ToArray())
                    Lift(curse);
                Log.Error($"[karma] {gain} for {price} could not be taken", problem);
            }
        });
        return isDone;
    }

    /// <summary>Lets a gain work that the run has taken before.</summary>
    void WorkAgain(KarmaCardEffect gain, Player hero)
    {
        KarmaCardEffect own = gain.Copy();
        _working.Add((own, hero));
        own.Reapply(hero);
    }

    /// <summary>Lets a curse strike the hero.</summary>
    /// <param name="isNew">
    /// False for a curse that has struck before, and comes back with a hero who was made anew.
    /// </param>
    void Strike(KarmaNegativeEffect curse, KarmaCardSaveData card, Player hero, bool isNew)
    {
        KarmaCardEffect own = curse.Copy();
        _curses[own] = card;
        _working.Add((own, hero));
        try
        {
            if (isNew)
                karma.Chance.During(own, () => own.Apply(hero));
            else
                own.Reapply(hero);
        }
        catch
        {
            Lift(own);
            throw;
        }
    }

    void LiftWhatIsOver(Player? hero)
    {
        KarmaCardEffect[] over = [.. _curses.Keys.Where(curse => !_curses[curse].HasActiveNegative)];
        ChangeAsOne(hero, () => Array.ForEach(over, Lift));
        // A curse that has only taken something gives nothing back at its end, so there is nothing to tell.
        KarmaNegativeEffect[] felt = [.. over.OfType<KarmaNegativeEffect>().Where(curse => curse.ReapplyOnRespawn)];
        if (felt.Length > 0)
            _relief = karma.Run(CurseRelief.Co_Show(felt, after: _relief));
        karma.NotifyNegativeProgressChanged();
    }

    void Lift(KarmaCardEffect effect)
    {
        foreach ((_, Player hero) in _working.FindAll(one => one.Effect == effect))
            End(effect, hero);
        _working.RemoveAll(one => one.Effect == effect);
        _curses.Remove(effect);
    }

    static void End(KarmaCardEffect effect, Player hero)
    {
        try
        {
            effect.CleanUp(hero);
        }
        catch (Exception problem)
        {
            Log.Error($"[karma] {effect} did not end as it should", problem);
        }
    }
}
