public sealed class DecimalSystemBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDecimalSystemEffect(player, instance, this);
}

/// <summary>It costs attack, and gives some back for every ten steps in a room.</summary>
public sealed class ActiveDecimalSystemEffect(Player player, BlessInstance instance, DecimalSystemBuff buff)
    : GatheringEffect(player, instance, buff)
{
    const int StepsPerStack = 10,
        MostSaved = 999;
    const float AttackPenalty = -0.15f,
        AttackBonusPerStack = 0.09f;

    float _scale;
    int _currentSteps,
        _currentStacks;

    int MaxStacks => (int)_scale;

    protected override void Begin()
    {
        // Players can write any number into the file.
        int saved = Instance.customStateValue is > 0 and var number ? (int)Math.Min(number, MostSaved) : 0;
        (_currentStacks, _currentSteps) = Math.DivRem(saved, StepsPerStack);
        OnStep(Step);
        OnRoomEnter(BeginAnew);
    }

    protected override void RecalculateStats()
    {
        Keep(BlessTag.Scale, ref _scale);
        Apply();
    }

    void Step()
    {
        _currentSteps += Rolls(Hero.AttributeSystem.StackDoubleGainChance) ? 2 : 1;
        if (_currentSteps >= StepsPerStack)
            Gain();
        Save();
    }

    void Gain()
    {
        _currentSteps -= StepsPerStack;
        if (_currentStacks >= MaxStacks)
        {
            // A lower grade may have left more of them than count now. They wait until it rises again.
            _currentSteps = 0;
            return;
        }
        bool isDouble = _currentStacks < 1 && Rolls(Hero.AttributeSystem.StackStartFromOneChance);
        _currentStacks = Math.Min(_currentStacks + (isDouble ? 2 : 1), MaxStacks);
        Apply();
        TellGain(_currentStacks);
    }

    void BeginAnew()
    {
        _currentSteps = 0;
        if (_currentStacks > 0 && !Rolls(Hero.AttributeSystem.StackRetentionChance))
        {
            _currentStacks = 0;
            Apply();
            TellLoss();
        }
        Save();
    }

    void Save() => Instance.customStateValue = _currentSteps + StepsPerStack * _currentStacks;

    void Apply() =>
        SetStat(
            StatType.Attack,
            ModifierType.Percent,
            AttackPenalty + AttackBonusPerStack * Math.Clamp(_currentStacks, 0, Math.Max(0, MaxStacks))
        );
}
