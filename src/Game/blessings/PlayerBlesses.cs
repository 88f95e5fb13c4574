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

    // In the order in which they came, also after some were lost: curses that draw one must find the same after a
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

    /// <summary>The player lays it on the board, or refuses it.</summary>
    public void AddBless(BlessInstance instance) =>
        PopupCanvasManager.Instance.blessBingoPopupController.Open(Hero, instance);

    /// <summary>The blessing begins to work with the next change of the board.</summary>
    public void AddBlessing(BlessInstance instanceToAdd)
    {
        if (!_owned.TryAdd(instanceToAdd.InstanceID, instanceToAdd))
            return;
        OnBlessingCountChanged?.Invoke(_owned.Count);
        onGetBlessingEvent?.Invoke(Hero);
    }

    /// <summary>Whoever removes a blessing that lies on the board also clears its slot.</summary>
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

    /// <summary>The blessings of a loaded run take the place of all others.</summary>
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
        // What one of them strikes may cost the hero another.
        foreach (IActiveBuffEffect effect in _activeEffects.ToArray())
            if (effect is IReleaseSkillBlessingEffect skill && _activeEffects.Contains(effect))
                skill.ApplyReleaseSkillAttackBonus(attackData);
    }

    /// <summary>
    /// Brings all effects in step with the blessings and their grades. Asked for while it works, it goes over them once
    /// more.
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
    /// Otherwise only the effects end, and begin anew with the next change of the board.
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

    /// <summary>Effects also listen to what outlives the hero.</summary>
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
        // Left in the run, it would come back from there as an effect that lies nowhere.
        SaveLoadDataManager.Instance.Runtime.blessings.RemoveAll(record => record.instanceId == id);
        BlessManager.Instance.Offers.MarkBlessingAsRunExcludedIfApplicable(removed);
        EndEffect(id, removed);
        // The stats are counted at once: health that is cut now is lost, while the next change of the board could give
        // it back.
        Hero.AttributeSystem.ForceRecalculate();
        return true;
    }

    void RefreshEffects()
    {
        AttributeSystem stats = Hero.AttributeSystem;
        float constant = 0;
        float percent = 0;
        // Life that a blessing has given once isn't healed again when it comes back.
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

    /// <summary>Outside of any scope: a new blessing heals by all that it adds.</summary>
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
                // Known before it begins, since it may use its blessing up at once.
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

    /// <summary>How much more it adds to the maximum than it ever did.</summary>
    (float Constant, float Percent) RecordMaxHp(BlessInstance blessing)
    {
        Hero.AttributeSystem.GetRunHpBonusesFromSource(blessing, out float constant, out float percent);
        blessing.MaxHpRecovery.Record(constant, percent, out float moreConstant, out float morePercent);
        return (moreConstant, morePercent);
    }

    /// <summary>A blessing at work, and the grades of which its effect knows.</summary>
    sealed class AppliedBlessing
    {
        long _grades;

        public AppliedBlessing(BlessInstance instance) => (Instance, _grades) = (instance, GradesOf(instance));

        public BlessInstance Instance { get; }

        /// <summary>None for blessings that only change stats, or nothing.</summary>
        public IActiveBuffEffect? Effect { get; set; }

        /// <summary>Whether tags or grades have changed since the last time.</summary>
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
