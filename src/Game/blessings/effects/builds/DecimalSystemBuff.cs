public sealed class DecimalSystemBuff : GatheringBuff
{
    public required int stepsPerStack;
    public required float attackPenalty,
        attackPerStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDecimalSystemEffect(player, instance, this);
}

/// <summary>Lowers the hero's attack, and gives a part of it back for every few steps in a room.</summary>
public sealed class ActiveDecimalSystemEffect(Player player, BlessInstance instance, DecimalSystemBuff buff)
    : GatheringEffect<DecimalSystemBuff>(player, instance, buff)
{
    const int MostSaved = 999;
    int _mostStacks,
        _currentSteps,
        _currentStacks;

    protected override void Begin()
    {
        // Players can write any number into the file.
        int saved = Instance.customStateValue is > 0 and var number ? (int)Math.Min(number, MostSaved) : 0;
        (_currentStacks, _currentSteps) = Math.DivRem(saved, Buff.stepsPerStack);
        OnStep(Step);
        OnRoomEnter(BeginAnew);
    }

    protected override void RecalculateStats()
    {
        _mostStacks = CountOf(BlessTag.Scale);
        Apply();
    }

    void Step()
    {
        _currentSteps += Rolls(Hero.AttributeSystem.Tuning.StackDoubleGainChance) ? 2 : 1;
        if (_currentSteps >= Buff.stepsPerStack)
            Gain();
        Save();
    }

    void Gain()
    {
        _currentSteps -= Buff.stepsPerStack;
        if (_currentStacks >= _mostStacks)
        {
            // A drop in grade can leave more stacks than count now. They are kept for when it rises again.
            _currentSteps = 0;
            return;
        }
        bool isDouble = _currentStacks < 1 && Rolls(Hero.AttributeSystem.Tuning.StackStartFromOneChance);
        _currentStacks = Math.Min(_currentStacks + (isDouble ? 2 : 1), _mostStacks);
        Apply();
        TellGain(_currentStacks);
    }

    void BeginAnew()
    {
        _currentSteps = 0;
        if (_currentStacks > 0 && !Rolls(Hero.AttributeSystem.Tuning.StackRetentionChance))
        {
            _currentStacks = 0;
            Apply();
            TellLoss();
        }
        Save();
    }

    void Save() => Instance.customStateValue = _currentSteps + Buff.stepsPerStack * _currentStacks;

    void Apply() =>
        SetStat(
            StatType.Attack,
            ModifierType.Percent,
            Buff.attackPerStack * Math.Min(_currentStacks, _mostStacks) - Buff.attackPenalty
        );
}
