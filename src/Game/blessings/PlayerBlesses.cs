using System.Collections.Immutable;
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The blessings that a hero owns, each with one effect at work. The board decides where they lie and how strong that
/// makes them.
/// </summary>
public sealed class PlayerBlesses : Component
{
    static readonly ImmutableArray<BlessTag> _tags = [.. Enum.GetValues<BlessTag>()];

    // Kept in the order in which they came, even after removals: a curse that draws one must draw the same after a
    // restart.
    readonly OrderedDictionary<string, BlessInstance> _owned = [];
    readonly Dictionary<string, AppliedBlessing> _applied = [];

    // In the order in which they began.
    readonly List<IActiveBuffEffect> _activeEffects = [];
    bool _isRefreshing,
        _isRefreshRequested;

    /// <summary>How many blessings are owned now.</summary>
    public event Action<int>? OnBlessingCountChanged;
    public event Action<Player>? onGetBlessingEvent;

    /// <summary>The hero's blessings by the identifiers of their instances.</summary>
    public IReadOnlyDictionary<string, BlessInstance> MyArtifacts => _owned;

    Player Hero => field ??= Object.Need<Player>();

    public bool HasBless(int artifactID) => TryGetBlessInstance(artifactID, out _);

    public bool HasBless(ItemIDType artifactID) => HasBless((int)artifactID);

    /// <summary>The first one of that kind.</summary>
    public bool TryGetBlessInstance(int artifactID, [NotNullWhen(true)] out BlessInstance? found)
    {
        foreach (BlessInstance blessing in _owned.Values)
        {
            if (blessing.BaseData.itemID != artifactID)
                continue;
            found = blessing;
            return true;
        }
        found = null;
        return false;
    }

    public void AddBless(int artifactID)
    {
        if (DataManager.Instance.ItemDB.GetItemByID(artifactID) is Bless record)
            AddBless(new BlessInstance(record, 1));
    }

    /// <summary>Lets the player place the blessing on the board, or refuse it.</summary>
    public void AddBless(BlessInstance instance) =>
        PopupCanvasManager.Instance.blessBingoPopupController.Open(Hero, instance);

    /// <summary>
    /// Adds a blessing to those that the hero owns. Its effect begins with the next change of the board.
    /// </summary>
    public void AddBlessing(BlessInstance instanceToAdd)
    {
        if (!_owned.TryAdd(instanceToAdd.InstanceID, instanceToAdd))
            return;
        OnBlessingCountChanged?.Invoke(_owned.Count);
        onGetBlessingEvent?.Invoke(Hero);
    }

    /// <summary>If the blessing lies on the board, the caller must clear its slot as well.</summary>
    public void RemoveBlessing(string instanceID)
    {
        KarmaRuntimeModifiers.NotifyBlessingRemoved(_owned.GetValueOrDefault(instanceID));
        if (TakeAway(instanceID))
            OnBlessingCountChanged?.Invoke(_owned.Count);
    }

    public void RemoveBlessing(int artifactID)
    {
        if (TryGetBlessInstance(artifactID, out BlessInstance? first))
            RemoveBlessing(first.InstanceID);
    }

    /// <summary>Called by an effect that has used its blessing up.</summary>
    public void RemoveConsumedBlessing(BlessInstance instance)
    {
        if (!TakeAway(instance.InstanceID))
            return;
        BingoManager.Instance.ClearSlotByInstanceId(instance.InstanceID);
        OnBlessingCountChanged?.Invoke(_owned.Count);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }

    /// <summary>Replaces all blessings with those of a loaded run.</summary>
    public void Load(IEnumerable<BlessInstance> blessings)
    {
        _owned.Clear();
        foreach (BlessInstance blessing in blessings)
            _owned[blessing.InstanceID] = blessing;
        Hero.HealthSystem.RestoreSaved(ReapplyAllBuffs);
        OnBlessingCountChanged?.Invoke(_owned.Count);
    }

    public void ApplyReleaseSkillAttackBonuses(AttackData attackData)
    {
        // The attack of one effect may end another one while this runs.
        foreach (IActiveBuffEffect effect in _activeEffects.ToArray())
            if (effect is IReleaseSkillBlessingEffect skill && _activeEffects.Contains(effect))
                skill.ApplyReleaseSkillAttackBonus(attackData);
    }

    /// <summary>
    /// Brings all effects in line with the owned blessings and their grades. If an effect calls this meanwhile,
    /// everything is gone through once more.
    /// </summary>
    public void ReapplyAllBuffs()
    {
        _isRefreshRequested = true;
        if (_isRefreshing)
            return;
        _isRefreshing = true;
        try
        {
            while (_isRefreshRequested)
            {
                _isRefreshRequested = false;
                RefreshEffects();
                BeginNewEffects();
            }
        }
        finally
        {
            _isRefreshing = _isRefreshRequested = false;
        }
    }

    /// <param name="clearDictionary">
    /// False ends only the effects; they begin again with the next change of the board.
    /// </param>
    public void ClearAllArtifacts(bool clearDictionary)
    {
        IActiveBuffEffect[] ended = [.. _activeEffects];
        _activeEffects.Clear();
        _applied.Clear();
        foreach (IActiveBuffEffect effect in ended)
            effect.CleanUp();
        Hero.ConditionHandler.ClearAllBlessOwnedEffects();
        if (!clearDictionary || _owned.Count == 0)
            return;
        _owned.Clear();
        OnBlessingCountChanged?.Invoke(0);
    }

    protected override void Update()
    {
        if (_activeEffects.Count == 0)
            return;
        GameManager game = GameManager.Instance;
        bool isEnteringFight =
            game.CurrentRoomPhase == GameManager.RoomPhase.Entry && game.CurrentRoom is { HasLivingEnemies: true };
        float seconds = isEnteringFight || game.InGamePlayPauseCheck() ? 0 : Clock.Delta;
        for (int i = 0; i < _activeEffects.Count; )
        {
            IActiveBuffEffect effect = _activeEffects[i];
            if (effect is IUpdatableBuff updatable)
                updatable.Update(seconds);
            // An effect that has ended itself has left the list, and the next one stands in its place.
            if (i < _activeEffects.Count && _activeEffects[i] == effect)
                i++;
        }
    }

    /// <summary>Effects also listen to objects that outlive the hero.</summary>
    protected override void Destroyed()
    {
        foreach (IActiveBuffEffect effect in _activeEffects.ToArray())
            effect.CleanUp();
        _activeEffects.Clear();
    }

    bool TakeAway(string id)
    {
        if (!_owned.Remove(id, out BlessInstance? removed))
            return false;
        // Otherwise the next start of the game would restore the blessing, without a slot on the board.
        SaveLoadDataManager.Instance.Runtime.blessings.RemoveAll(record => record.instanceId == id);
        BlessManager.Instance.Offers.MarkBlessingAsRunExcludedIfApplicable(removed);
        EndEffect(id, removed);
        // Calculated at once, so that life above the lower maximum is lost. At the next change of the board it would be
        // given back.
        Hero.AttributeSystem.ForceRecalculate();
        return true;
    }

    void RefreshEffects()
    {
        AttributeSystem stats = Hero.AttributeSystem;
        float constant = 0;
        float percent = 0;
        // A blessing that returns to the board doesn't heal the same life a second time.
        using BlessingGradeRefreshScope scope = BlessingGradeRefreshScope.Begin(Hero.HealthSystem);
        stats.BeginBatchUpdate();
        try
        {
            foreach ((string id, AppliedBlessing applied) in _applied.ToArray())
            {
                BlessInstance blessing = applied.Instance;
                if (_owned.GetValueOrDefault(id) != blessing)
                {
                    EndEffect(id, blessing);
                    continue;
                }
                if (!applied.TakeGrades())
                    continue;
                if (applied.Effect is null)
                    Hero.ConditionHandler.RefreshBlessingStatGrades(blessing);
                blessing.NotifyGradeUpgraded();
                (float moreConstant, float morePercent) = RecordMaxHp(blessing);
                constant += moreConstant;
                percent += morePercent;
            }
            stats.ForceRecalculate();
            if (constant > 0 || percent > 0)
                scope.SetMaxHpRecoveryLimit(
                    (int)MathF.Round(stats.GetCalculateStat(StatType.Hp))
                        - (int)MathF.Round(stats.GetMaxHpWithoutRunBonuses(constant, percent))
                );
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    /// <summary>
    /// Needs no <see cref="BlessingGradeRefreshScope"/>: a new blessing heals all the life that it adds.
    /// </summary>
    void BeginNewEffects()
    {
        AttributeSystem stats = Hero.AttributeSystem;
        stats.BeginBatchUpdate();
        try
        {
            foreach ((string id, BlessInstance blessing) in _owned.ToArray())
            {
                if (_applied.ContainsKey(id) || !_owned.ContainsKey(id))
                    continue;
                // Registered before the effect begins, since that may use up its blessing at once.
                AppliedBlessing applied = _applied[id] = new(blessing);
                applied.Effect = blessing.BaseData.buffEffect.EnterEffect(Hero, blessing);
                RecordMaxHp(blessing);
                if (applied.Effect is not { } effect)
                    continue;
                if (_applied.GetValueOrDefault(id) == applied)
                    _activeEffects.Add(effect);
                else
                    effect.CleanUp();
            }
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    void EndEffect(string id, BlessInstance blessing)
    {
        BlessingGradeRefreshScope.ForbidClampRestoration(Hero.HealthSystem);
        if (_applied.Remove(id, out AppliedBlessing? applied) && applied.Effect is { } effect)
        {
            _activeEffects.Remove(effect);
            effect.CleanUp();
        }
        Hero.ConditionHandler.RemoveEffectsByOwner(blessing);
    }

    /// <summary>By how much the blessing now adds more to the maximum life than it ever did before.</summary>
    (float Constant, float Percent) RecordMaxHp(BlessInstance blessing)
    {
        Hero.AttributeSystem.GetRunHpBonusesFromSource(blessing, out float constant, out float percent);
        blessing.MaxHpRecovery.Record(constant, percent, out float moreConstant, out float morePercent);
        return (moreConstant, morePercent);
    }

    /// <summary>A blessing whose effect has begun, and the grades that the effect knows.</summary>
    sealed class AppliedBlessing
    {
        long _grades;

        public AppliedBlessing(BlessInstance instance) => (Instance, _grades) = (instance, GradesOf(instance));

        public BlessInstance Instance { get; }

        /// <summary>Null for blessings that only change stats, or do nothing.</summary>
        public IActiveBuffEffect? Effect { get; set; }

        /// <summary>Notes the present tags and grades. True if they have changed since the last time.</summary>
        public bool TakeGrades()
        {
            long now = GradesOf(Instance);
            bool hasChanged = now != _grades;
            _grades = now;
            return hasChanged;
        }

        static long GradesOf(BlessInstance blessing)
        {
            // Three bits for each tag: its grade, and whether it works.
            long all = blessing.BaseGrade;
            foreach (BlessTag tag in _tags)
                all = all << 3 | (long)blessing.GetGradeForTag(tag) << 1 | (blessing.ActiveTags.Contains(tag) ? 1L : 0);
            return all;
        }
    }
}
