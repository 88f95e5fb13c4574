/// <summary>Takes something from the hero once, and does nothing afterwards.</summary>
public abstract class KarmaNegativeLossEffect : KarmaNegativeEffect
{
    public sealed override bool ReapplyOnRespawn => false;

    /// <summary>Whether the hero has what it takes now. Otherwise the card would be free.</summary>
    protected abstract bool CanBePaid { get; }

    public sealed override bool IsAvailableForPlayerType(PlayerType playerType) => CanBePaid;

    public sealed override void Begin(WorkingCard card)
    {
        Take(card.Hero);
        card.ShowOn(card.Hero);
    }

    protected abstract void Take(Player player);
}
