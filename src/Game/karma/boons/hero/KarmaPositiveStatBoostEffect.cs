/// <summary>Makes one of the hero's numbers better.</summary>
public abstract class KarmaPositiveStatBoostEffect : KarmaPositiveEffect
{
    public override bool IncludeInTutorialKarmaOfferPool() => true;
}
