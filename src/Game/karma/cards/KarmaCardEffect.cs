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

    /// <summary>
    /// Lets the card work: called when it is taken, and again when its hero was made anew, for instance after a load.
    /// What it begins through <paramref name="card"/> ends with it. A record serves all games, so the card keeps what
    /// it must remember in there.
    /// </summary>
    public virtual void Begin(WorkingCard card) { }

    /// <summary>False for a card that does its work once, such as one that gives gold.</summary>
    public virtual bool ReapplyOnRespawn => true;

    // Single steps of what TakenCards does, for others who build on the game.
    public void Apply(Player player) => KarmaManager.Instance.Cards.Begin(new(this, player, isNew: true));

    public void Reapply(Player player) => KarmaManager.Instance.Cards.Begin(new(this, player, isNew: false));

    public void CleanUp(Player player) => KarmaManager.Instance.Cards.End(this, player);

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

    /// <summary>What that bonus is worth to the hero who plays, and so what his attack will really change by.</summary>
    protected static float GainOfHero(StatType stat, float bonus) =>
        GameManager.Instance.ActivePlayer?.AttributeSystem.GainOf(stat, bonus) ?? bonus;

    /// <summary>A fraction as the percentage that players read: 10 for 0.1.</summary>
    protected static int Percent(float fraction) => (int)MathF.Round(fraction * 100);

    static string Text(TextRecord? text) => text is null ? "" : Game.Of<Texts>().Of(text);
}
