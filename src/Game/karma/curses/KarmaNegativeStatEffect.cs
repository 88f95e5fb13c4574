/// <summary>A plain curse, which only changes numbers of the hero or of enemies.</summary>
public abstract class KarmaNegativeStatEffect : KarmaNegativeEffect
{
    public override bool IncludeInTutorialKarmaOfferPool() => true;
}
