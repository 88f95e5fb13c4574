using Engine;

/// <summary>
/// The karma cards that work on the hero of this run. The gain of a card and its curse work apart from each other, each
/// as a <see cref="WorkingCard"/>.
/// </summary>
public sealed class TakenCards(KarmaManager karma)
{
    readonly List<WorkingCard> _working = [];

    /// <summary>Tells the player which curses have ended.</summary>
    Routine? _relief;

    /// <summary>How much more karma the hero earns for his cards: 0.1 for a tenth more.</summary>
    public float KarmaBonus => _working.Sum(static card => card.Record.GetKarmaAcquisitionBonusFraction());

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

    /// <summary>The records of one kind that work now.</summary>
    public IEnumerable<T> Working<T>()
        where T : KarmaCardEffect => _working.Select(card => card.Record).OfType<T>();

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
            foreach (WorkingCard known in _working.FindAll(card => card.Record.EffectId == effect.EffectId))
                End(known);
            Begin(new(effect, hero, isNew: false));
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

    /// <summary>Lets one half of a card work. One that fails takes back what it has changed, and throws.</summary>
    public void Begin(WorkingCard card)
    {
        _working.Add(card);
        try
        {
            card.Record.Begin(card);
        }
        catch
        {
            End(card);
            throw;
        }
    }

    public void End(KarmaCardEffect record, Player hero) =>
        _working.FindAll(card => card.Record == record && card.Hero == hero).ForEach(End);

    /// <summary>Ends all cards, with the run or with the hero who had them.</summary>
    public void CleanUp() =>
        karma.Enemies.ChangeAsOne(() =>
        {
            foreach (WorkingCard card in _working.ToArray())
                End(card);
            karma.Chance.Reset();
            // Others who build on the game may have changed something without a card.
            karma.Enemies.Clear();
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
        ChangeAsOne(hero, () =>
        {
            try
            {
                if (price is not null && card.HasActiveNegative)
                    BeginNew(new(price, hero, isNew: true) { CurseOf = card });
                if (gain is not null)
                    BeginNew(new(gain, hero, isNew: true));
                Saved.Add(card);
                SaveLoadDataManager.Instance.Player1.acquiredKarmaCards.Add(card);
                isDone = true;
            }
            catch (Exception problem)
            {
                foreach (WorkingCard curse in _working.FindAll(one => one.CurseOf == card))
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
            Begin(new(effect, hero, isNew: false) { CurseOf = curseOf });
        }
        catch (Exception problem)
        {
            Log.Error($"[karma] {effect} was not restored", problem);
        }
    }

    /// <summary>A card that is taken has random numbers of its own.</summary>
    void BeginNew(WorkingCard card) => karma.Chance.During(card.Record, () => Begin(card));

    void LiftWhatIsOver(Player? hero)
    {
        List<WorkingCard> over = _working.FindAll(static card => card.CurseOf is { HasActiveNegative: false });
        ChangeAsOne(hero, () => over.ForEach(End));
        // A curse that only took something once gives nothing back, so the player needn't hear of its end.
        KarmaNegativeEffect[] felt =
        [
            .. over.Select(static card => card.Record)
                .OfType<KarmaNegativeEffect>()
                .Where(curse => curse.ReapplyOnRespawn),
        ];
        if (felt.Length > 0)
            _relief = karma.Run(CurseRelief.Co_Show(felt, after: _relief));
        karma.NotifyNegativeProgressChanged();
    }

    void End(WorkingCard card)
    {
        try
        {
            card.End();
        }
        catch (Exception problem)
        {
            Log.Error($"[karma] {card.Record} did not end as it should", problem);
        }
        _working.Remove(card);
    }
}
