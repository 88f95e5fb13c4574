using System.Reflection;
using Engine;

/// <summary>
/// One half of a karma card: what the hero gains, or what it costs. Each kind has a class of its own, each grade a
/// record, named after both: "KarmaPositiveAttackBoostEffect_G2". Saves know cards by that name.
/// </summary>
[Folder("karma/cards", Many = true)]
public abstract class KarmaCardEffect : ContentRecord, IChecked
{
    /// <summary>The name that saves have for the card, where it differs from that of its record.</summary>
    public string effectId = "";

    public int grade = 1;

    /// <summary>
    /// Counts only in runs that an early version has begun: there a gain of weight 2 is drawn twice as often as one of
    /// weight 1.
    /// </summary>
    public float weight = 1;

    public TextRecord? title,
        description;

    public string EffectId => string.IsNullOrWhiteSpace(effectId) ? Name : effectId;
    public int Grade => grade;
    public float Weight => weight;

    // The texts as records, and as they read now.
    public TextRecord? TitleLoc => title;
    public TextRecord? DescriptionLoc => description;
    public string Title => Text(title) is { Length: > 0 } known ? known : Name;
    public string Description => Text(description);

    /// <summary>The random numbers of this effect. A card from an offer gets the same ones each time.</summary>
    protected IChance Draws =>
        KarmaManager.Instance.TryCreateDeterministicEffectRandom(EffectId, out IChance? same)
            ? same
            : Game.Of<IChance>();

    public virtual string GetDescription() =>
        description is not null && GetDescriptionArguments() is { Length: > 0 } values
            ? Game.Of<Texts>().Format(description.Name, values)
            : Description;

    /// <summary>What fills the blanks of the description.</summary>
    public virtual object[]? GetDescriptionArguments() => null;

    /// <summary>0.1 for a tenth more karma.</summary>
    public virtual float GetKarmaAcquisitionBonusFraction() => 0;

    public virtual bool IncludeInTutorialKarmaOfferPool() => false;

    public virtual bool IsAvailableForPlayerType(PlayerType playerType) => true;

    /// <summary>Called when the card is taken.</summary>
    public virtual void Apply(Player player) { }

    /// <summary>
    /// Called when the hero was created again, for instance after a load, and has lost what the card gave.
    /// </summary>
    public virtual void Reapply(Player player) => Apply(player);

    /// <summary>False for a card that does its work once, such as one that gives gold.</summary>
    public virtual bool ReapplyOnRespawn => true;

    /// <summary>
    /// Called when the card ends. What was changed through <see cref="ApplyStatModifier"/> and
    /// <see cref="ChangeEnemies"/> is taken back here; all else the card must take back itself.
    /// </summary>
    public virtual void CleanUp(Player player)
    {
        player.AttributeSystem.RemoveAllModifiersFromSource(this);
        KarmaManager.Instance.RemoveEnemyStatModifiers(this);
    }

    /// <summary>A card that is taken works through a copy of its record, so what it remembers is its own.</summary>
    public KarmaCardEffect Copy()
    {
        // A plain copy would share the lists that the record began with.
        var copy = (KarmaCardEffect)Activator.CreateInstance(GetType())!; // Content makes them in the same way.
        foreach (FieldInfo field in GetType().GetFields())
            field.SetValue(copy, field.GetValue(this));
        copy.Name = Name;
        return copy;
    }

    public virtual void Check(ContentCheck check)
    {
        check.That(grade is >= 1 and <= 3, grade);
        check.That(weight >= 0, weight);
        // Rules, saves and the map of old names find a card by this form.
        if (Name != $"{GetType().Name}_G{grade}")
            check.Mistake($"expected the name {GetType().Name}_G{grade}, after class and grade");
        if (description is null)
            check.Mistake("a card needs a description");
    }

    protected void ApplyStatModifier(Player player, StatType stat, float value, ModifierType type)
    {
        player.AttributeSystem.AddModifier(stat, new(value, type, this, StatModifierLayer.Run));
        player.AttributeSystem.SetDirty();
    }

    /// <summary>Fractions: 0.1 for a tenth more. They add up with those of other cards.</summary>
    protected void ChangeEnemies(float attack = 0, float health = 0, float attackSpeed = 0, float moveSpeed = 0) =>
        KarmaManager.Instance.ApplyEnemyStatModifiers(this, attack, health, attackSpeed, moveSpeed);

    /// <summary>
    /// For <see cref="CleanUp"/>: what becomes of a number that this card has set to <paramref name="own"/>. That is 0,
    /// unless another card has set it since then.
    /// </summary>
    protected static float TakeBack(float current, float own) => current == own ? 0 : current;

    /// <summary>A fraction as the percentage that players read: 10 for 0.1.</summary>
    protected static int Percent(float fraction) => (int)MathF.Round(fraction * 100);

    static string Text(TextRecord? text) => text is null ? "" : Game.Of<Texts>().Of(text);
}
