/// <summary>
/// Lowers the hero's sight by an entry under this card, which is removed by the same key; only a
/// new card is shown.
/// </summary>
public sealed class KarmaNegativeVisionReductionEffect : KarmaNegativeEffect
{
    public required float reduction;

    public override void Begin(WorkingCard card)
    {
        PlayerVisionModifiers sight = PlayerVisionModifiers.For(card.Hero);
        card.Listen(() => sight.Set(card, -reduction), () => sight.Remove(card));
        if (card.IsNew)
            card.ShowOn(card.Hero);
    }

    public override object[] GetDescriptionArguments() => [Percent(reduction)];
}
