/// <summary>Takes something from the hero once, and does nothing afterwards.</summary>
public abstract class KarmaNegativeLossEffect : KarmaNegativeEffect
{
    public sealed override bool ReapplyOnRespawn => false;

    public sealed override void Begin(WorkingCard card)
    {
        Take(card.Hero);
        card.ShowOn(card.Hero);
    }

    protected abstract void Take(Player player);
}
