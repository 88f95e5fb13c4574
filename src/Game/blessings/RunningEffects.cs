using System.Collections.Immutable;
using Engine;

/// <summary>
/// The effects of the blessings that a hero owns, one for each. They follow the blessings with each change of the
/// board: effects of new blessings begin, those of lost ones end, and the others learn of new grades.
/// </summary>
sealed class RunningEffects(PlayerBlesses blessings)
{
    static readonly ImmutableArray<BlessTag> _tags = [.. Enum.GetValues<BlessTag>()];

    readonly Dictionary<string, AppliedBlessing> _applied = [];

    /// <summary>In the order in which they began.</summary>
    readonly List<IActiveBuffEffect> _active = [];
    bool _isRefreshing,
        _isRefreshRequested;

    Player Hero => blessings.Hero;
    IReadOnlyDictionary<string, BlessInstance> Owned => blessings.MyArtifacts;

    /// <summary>
    /// Brings all effects in line with the owned blessings and their grades. If an effect calls this meanwhile,
    /// everything is gone through once more.
    /// </summary>
    public void Refresh()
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
                RefreshOld();
                BeginNew();
            }
        }
        finally
        {
            _isRefreshing = _isRefreshRequested = false;
        }
    }

    public void End(string id, BlessInstance blessing)
    {
        BlessingGradeRefreshScope.ForbidClampRestoration(Hero.HealthSystem);
        if (_applied.Remove(id, out AppliedBlessing? applied) && applied.Effect is { } effect)
        {
            _active.Remove(effect);
            effect.CleanUp();
        }
        Hero.ConditionHandler.RemoveEffectsByOwner(blessing);
    }

    public void EndAll()
    {
        IActiveBuffEffect[] ended = [.. _active];
        _active.Clear();
        _applied.Clear();
        foreach (IActiveBuffEffect effect in ended)
            effect.CleanUp();
    }

    public void StrengthenSkill(AttackData attack)
    {
        // The attack of one effect may end another one while this runs.
        foreach (IActiveBuffEffect effect in _active.ToArray())
            if (effect is IReleaseSkillBlessingEffect skill && _active.Contains(effect))
                skill.ApplyReleaseSkillAttackBonus(attack);
    }

    public void Update()
    {
        if (_active.Count == 0)
            return;
        GameManager game = GameManager.Instance;
        bool isEnteringFight =
            game.CurrentRoomPhase == GameManager.RoomPhase.Entry && game.CurrentRoom is { HasLivingEnemies: true };
        float seconds = isEnteringFight || game.InGamePlayPauseCheck() ? 0 : Hero.Clock.Delta;
        for (int i = 0; i < _active.Count; )
        {
            IActiveBuffEffect effect = _active[i];
            if (effect is IUpdatableBuff updatable)
                updatable.Update(seconds);
            // An effect that has ended itself has left the list, and the next one stands in its place.
            if (i < _active.Count && _active[i] == effect)
                i++;
        }
    }

    void RefreshOld()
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
                if (Owned.GetValueOrDefault(id) != blessing)
                {
                    End(id, blessing);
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
    void BeginNew()
    {
        AttributeSystem stats = Hero.AttributeSystem;
        stats.BeginBatchUpdate();
        try
        {
            foreach ((string id, BlessInstance blessing) in Owned.ToArray())
            {
                if (_applied.ContainsKey(id) || !Owned.ContainsKey(id))
                    continue;
                // Registered before the effect begins, since that may use up its blessing at once.
                AppliedBlessing applied = _applied[id] = new(blessing);
                applied.Effect = blessing.BaseData.buffEffect.EnterEffect(Hero, blessing);
                RecordMaxHp(blessing);
                if (applied.Effect is not { } effect)
                    continue;
                if (_applied.GetValueOrDefault(id) == applied)
                    _active.Add(effect);
                else
                    effect.CleanUp();
            }
        }
        finally
        {
            stats.EndBatchUpdate();
        }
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
