/// <summary>Takes something from the hero once, and does nothing afterwards.</summary>
public abstract class KarmaNegativeLossEffect : KarmaNegativeEffect
{
    public override bool ReapplyOnRespawn => false;

    public sealed override void Apply(Player player)
    {
        Take(player);
        ShowOn(player);
    }

    protected abstract void Take(Player player);
}
