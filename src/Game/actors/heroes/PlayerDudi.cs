using Engine;

/// <summary>
/// Gathers souls by its blows. Each soul makes critical hits more likely. The skill spends all of them at once, and is
/// the stronger the more there are.
/// </summary>
public sealed class PlayerDudi : Player
{
    /// <summary>How many souls he can have, and how many from the third breakthrough on.</summary>
    public required int mostSouls,
        breakthrough3Souls;

    /// <summary>How many blows bring a soul; 0 or less for no souls at all.</summary>
    public int stacksRequiredForSoul = 3;

    /// <summary>What each soul adds to the critical rate, in percent.</summary>
    public float critRatePerSoul = 4;

    /// <summary>How often a skill leaves the souls at the last breakthrough, from 0 to 1.</summary>
    public required float fullBreakThroughRate;

    /// <summary>
    /// The skills with two souls, with three and so on. With one soul the skill is <see cref="Player.chargeAttack"/>.
    /// </summary>
    public required List<AttackData> soulAttacks;
    public required SoulCircle souls;

    /// <summary>Holds a mark for each blow that counts towards the next soul.</summary>
    public required SceneObject attackStackParent;

    readonly object soulCritRateSource = new(),
        soulSkillDamageSource = new();
    readonly HitWaves _waves = new();

    /// <summary>How strong each soul is, as karma made it.</summary>
    readonly List<float> _strengths = [];

    public int SoulCount => _strengths.Count;
    public int AttackStack => Stack.Count;

    /// <summary>How strong each soul is.</summary>
    public override IReadOnlyList<float> Gathered
    {
        get => [.. _strengths];
        set
        {
            _strengths.Clear();
            _strengths.AddRange(value.Where(static strength => strength > 0).Take(MaxSouls));
            ShowSouls();
        }
    }

    /// <summary>Each skill costs souls.</summary>
    public override bool HasWhatSkillNeeds => SoulCount > 0;

    EveryFewBlows Stack => field ??= new(this);
    Summoner Summoner => field ??= new(this, this);
    int MaxSouls => BreakthroughLevel >= 3 ? breakthrough3Souls : mostSouls;
    float SoulCriticalRate => _strengths.Sum() * critRatePerSoul;

    public void AddSoul()
    {
        Summoner.BringAtOnce(
            (strength, isDuplicate) =>
            {
                if (SoulCount >= MaxSouls)
                    return;
                _strengths.Add(strength);
                ShowSouls();
            }
        );
    }

    /// <summary>Takes the newest soul away, if there is one.</summary>
    public void RemoveSoul()
    {
        if (SoulCount == 0)
            return;
        _strengths.RemoveAt(SoulCount - 1);
        ShowSouls();
    }

    /// <summary>Souls are used up, unless the last breakthrough keeps them.</summary>
    public void ResetSouls()
    {
        if (BreakthroughLevel < 5 || Game.Of<IChance>().Part() > fullBreakThroughRate)
            ForgetSouls();
    }

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        _waves.Forget();
        if (!preserveCombatVitals)
            ForgetStack();
        ShowSouls();
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        ForgetStack();
        ForgetSouls();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (
            attackData.isNormalAttack
            && target is HealthSystem
            && _waves.TryCount(attackData, damageInfo.HitWaveSerial)
        )
            GainStack();
    }

    public override void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        if (!HasWhatSkillNeeds)
        {
            RefuseSkill();
            return;
        }
        base.PerformSkillActionFromCasting(
            SoulCount == 1 ? chargeAttack : soulAttacks[SoulCount - 2],
            onAttackStart,
            onAttackComplete,
            chargeSkillLevel
        );
    }

    public override string GetPassiveDescription(string format) =>
        Fill(format, 0, 1, MaxSouls, stacksRequiredForSoul, 1, critRatePerSoul);

    public override string GetActiveDescription(string format) => Fill(format, 1, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, breakthrough3Souls),
            5 => Fill(format, Percent(fullBreakThroughRate)),
            _ => format,
        };

    public override void Check(Template template, ContentCheck check)
    {
        base.Check(template, check);
        if (soulAttacks.Count != breakthrough3Souls - 1)
            check.Mistake(
                $"{breakthrough3Souls} souls need {breakthrough3Souls - 1} attacks beside the chargeAttack",
                nameof(soulAttacks)
            );
    }

    protected internal override IEnumerable<Vector2Int> ReachNow =>
        SoulCount > 1 ? CellsOf(soulAttacks[SoulCount - 2]) : base.ReachNow;

    protected override IEnumerable<AttackData> ActionAttacks => base.ActionAttacks.Concat(soulAttacks);

    protected override void LetGo(AttackData attack)
    {
        if (attack != chargeAttack && !soulAttacks.Contains(attack))
        {
            base.LetGo(attack);
            return;
        }
        // The souls are spent, but what they added still counts for this one blow.
        float before = SoulCriticalRate,
            strength = _strengths.Count > 0 ? _strengths.Average() : 1;
        ResetSouls();
        if (strength != 1)
            AddForOneUse(attack, soulSkillDamageSource, BonusType.PercentDamage, strength - 1);
        if (before > SoulCriticalRate)
            AddForOneUse(attack, soulCritRateSource, BonusType.ConstCriticalRate, before - SoulCriticalRate);
        base.LetGo(attack);
    }

    void GainStack()
    {
        if (stacksRequiredForSoul <= 0)
            return;
        for (int due = Stack.Add(stacksRequiredForSoul); due > 0; due--)
            AddSoul();
        ShowStack();
    }

    void ForgetStack()
    {
        Stack.Forget();
        ShowStack();
    }

    void ForgetSouls()
    {
        _strengths.Clear();
        ShowSouls();
    }

    void ShowStack()
    {
        int shown = 0;
        foreach (SceneObject mark in attackStackParent.Children)
            mark.IsOn = shown++ < AttackStack;
    }

    void ShowSouls()
    {
        souls.Show(_strengths);
        AttributeSystem.RemoveAllModifiersFromSource(soulCritRateSource);
        if (SoulCount > 0)
            AttributeSystem.AddModifier(
                StatType.CriticalRate,
                new(SoulCriticalRate, ModifierType.Const, soulCritRateSource, StatModifierLayer.Run)
            );
    }
}
