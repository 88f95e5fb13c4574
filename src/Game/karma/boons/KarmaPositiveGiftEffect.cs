/// <summary>Gives something once, and does nothing afterwards.</summary>
public abstract class KarmaPositiveGiftEffect : KarmaPositiveEffect
{
    public sealed override bool ReapplyOnRespawn => false;

    public sealed override void Begin(WorkingCard card) => Give(card.Hero);

    protected abstract void Give(Player hero);
}
