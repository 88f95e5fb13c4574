/// <summary>
/// Heals the hero whenever he gets a blessing, by listening to his own collection.
/// </summary>
public sealed class KarmaPositiveHealOnBlessingAcquiredEffect : KarmaPositiveHealEffect
{
    public override void Begin(WorkingCard card)
    {
        PlayerBlesses owned = card.Hero.currentPlayerBlesses;
        card.Listen(() => owned.onGetBlessingEvent += Heal, () => owned.onGetBlessingEvent -= Heal);
    }
}
