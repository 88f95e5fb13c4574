using Engine;

/// <summary>What a karma card costs, for some floors.</summary>
public abstract class KarmaNegativeEffect : KarmaCardEffect
{
    /// <summary>Appears above the hero or enemy that the curse strikes, so that players see what happened.</summary>
    public Picture? sign;

    /// <summary>As long as it lasts, every enemy is an elite.</summary>
    public virtual bool ForcesElites => false;
}
