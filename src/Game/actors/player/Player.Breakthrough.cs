/// <summary>What a hero has earned by breakthroughs.</summary>
public partial class Player
{
    public List<BreakthroughBonus> breakthroughBonuses = [];

    /// <summary>From 0 to 5. Asked anew each time, since it can rise in the camp.</summary>
    protected int BreakthroughLevel =>
        GameManager.Instance.IsCharacterPracticeActive
            ? CharacterPractice.CharacterPracticeBreakthroughLevel
            : HeroRecords.BreakthroughOf(SaveLoadDataManager.Instance.Server, playerType);

    /// <summary>A breakthrough's bonus as descriptions say it.</summary>
    protected float PercentOfBreakthrough(int level) =>
        breakthroughBonuses.Find(bonus => bonus.level == level) is not { } bonus
            ? 0
            // Critical rates are counted in percents already.
            : MathF.Round(Math.Abs(bonus.amount) * (bonus.stat == StatType.CriticalRate ? 1 : 100), 2);

    /// <summary>Called before the hero's health is restored, which depends on these bonuses.</summary>
    internal void ApplyBreakthroughBonuses()
    {
        int level = BreakthroughLevel;
        foreach (BreakthroughBonus bonus in breakthroughBonuses)
            if (level >= bonus.level)
                AttributeSystem.AddModifier(bonus.stat, new(bonus.amount, bonus.kind, this, StatModifierLayer.Meta));
    }
}
