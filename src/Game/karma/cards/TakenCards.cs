using Engine;

/// <summary>
/// The karma cards that work on the hero of this run. The gain of a card and its curse work apart from each other, each
/// through a copy of its record, and that copy knows what to take back at the end.
/// </summary>
public sealed class TakenCards(KarmaManager karma)
{
    readonly List<CardHalf> _working = [];

    /// <summary>Tells the player which curses have ended.</summary>
    Routine? _relief;

    /// <summary>How many curses forbid the hero his skill.</summary>
    public int SkillBlocks { get; set; }

    /// <summary>How much more karma the hero earns for his cards: 0.1 for a tenth more.</summary>
    public float KarmaBonus => _working.Sum(static half => half.Effect.GetKarmaAcquisitionBonusFraction());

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
        where T : KarmaCardEffect => _working.Select(half => half.Effect).OfType<T>();

    /// <summary>Gives the gain for the run, and the curse for some floors. False when nothing has changed.</summary>
    /// <param name="durationFloors">0 for a curse that lasts for the whole run.</param>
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

    /// <summary>Gives a gain. One that the hero already has begins anew, unless it works only once.</summary>
    public bool GiveAgain(KarmaPositiveEffect effect, Player hero)
    {
        if (!AreAllowed || !Gains.Contains(effect.EffectId))
            return Give(effect, hero);
        if (!effect.ReapplyOnRespawn)
            return false;
        ChangeAsOne(hero, () =>
        {
            foreach (CardHalf known in _working.FindAll(half => half.Effect.EffectId == effect.EffectId))
                End(known);
            Begin(effect.Copy(), hero, isNew: false);
        });
        return true;
    }

    /// <summary>
    /// Recalculates the stats of hero and enemies only once, at the end, however much the given call changes.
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

    /// <summary>Call it when the hero was created again: gives him the cards that the run has taken.</summary>
    public void Restore(Player hero) => ChangeAsOne(hero, () =>
        {
            CleanUp();
            if (!AreAllowed)
                return;
            foreach (KarmaCardSaveData card in Saved.ToArray())
            {
                if (card.HasActiveNegative)
                    TryBeginAgain(karma.GetEffectById(card.negativeId) as KarmaNegativeEffect, hero, curseOf: card);
                TryBeginAgain(karma.GetEffectById(card.positiveId), hero, curseOf: null);
            }
        });

    /// <summary>Ends all cards, with the run or with the hero who had them.</summary>
    public void CleanUp() =>
        karma.Enemies.ChangeAsOne(() =>
        {
            foreach (CardHalf half in _working.ToArray())
                End(half);
            karma.Enemies.Clear();
            karma.Chance.Reset();
            (karma.PlayerProjectileSpeedMultiplier, SkillBlocks) = (1, 0);
            KarmaDirectionalEnforceRunner.StopEnforcement();
            KarmaRuntimeModifiers.Reset();
        });

    /// <summary>Call it when the hero has gone down: ends the curses that lasted until that floor.</summary>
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
        KarmaCardEffect? ownGain = gain?.Copy(),
            ownPrice = price?.Copy();
        ChangeAsOne(hero, () =>
        {
            try
            {
                if (ownPrice is not null && card.HasActiveNegative)
                    Begin(ownPrice, hero, isNew: true, curseOf: card);
                if (ownGain is not null)
                    Begin(ownGain, hero, isNew: true);
                Saved.Add(card);
                SaveLoadDataManager.Instance.Player1.acquiredKarmaCards.Add(card);
                isDone = true;
            }
            catch (Exception problem)
            {
                foreach (CardHalf curse in _working.FindAll(half => half.CurseOf == card))
                    End(curse);
                Log.Error($"[karma] {gain} for {price} could not be taken", problem);
            }
        });
        return isDone;
    }

    /// <summary>
    /// Gives one half of a card to a hero who was created again. A half that fails must not take the others with it.
    /// </summary>
    void TryBeginAgain(KarmaCardEffect? effect, Player hero, KarmaCardSaveData? curseOf)
    {
        if (effect is not { ReapplyOnRespawn: true })
            return;
        try
        {
            Begin(effect.Copy(), hero, isNew: false, curseOf);
        }
        catch (Exception problem)
        {
            Log.Error($"[karma] {effect} was not restored", problem);
        }
    }

    /// <summary>Lets one half of a card work. One that fails takes back what it has changed, and throws.</summary>
    /// <param name="own">A copy for this hero alone.</param>
    /// <param name="isNew">False for a half that the run has had before.</param>
    /// <param name="curseOf">The card whose curse this is; null for a gain.</param>
    void Begin(KarmaCardEffect own, Player hero, bool isNew, KarmaCardSaveData? curseOf = null)
    {
        var half = new CardHalf(own, hero, curseOf);
        _working.Add(half);
        try
        {
            if (isNew)
                karma.Chance.During(own, () => own.Apply(hero));
            else
                own.Reapply(hero);
        }
        catch
        {
            End(half);
            throw;
        }
    }

    void LiftWhatIsOver(Player? hero)
    {
        List<CardHalf> over = _working.FindAll(static half => half.CurseOf is { HasActiveNegative: false });
        ChangeAsOne(hero, () => over.ForEach(End));
        // A curse that only took something once gives nothing back, so the player needn't hear of its end.
        KarmaNegativeEffect[] felt =
        [
            .. over.Select(static half => half.Effect)
                .OfType<KarmaNegativeEffect>()
                .Where(curse => curse.ReapplyOnRespawn),
        ];
        if (felt.Length > 0)
            _relief = karma.Run(CurseRelief.Co_Show(felt, after: _relief));
        karma.NotifyNegativeProgressChanged();
    }

    void End(CardHalf half)
    {
        try
        {
            half.Effect.CleanUp(half.Hero);
        }
        catch (Exception problem)
        {
            Log.Error($"[karma] {half.Effect} did not end as it should", problem);
        }
        _working.Remove(half);
    }

    /// <summary>The gain or the curse of a card, while it works.</summary>
    /// <param name="CurseOf">The card whose curse this is; null for a gain.</param>
    sealed record CardHalf(KarmaCardEffect Effect, Player Hero, KarmaCardSaveData? CurseOf);
}
