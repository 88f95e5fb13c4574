/// <summary>One of the nine plain curses: they only change numbers.</summary>
public abstract class KarmaNegativeStatEffect : KarmaNegativeEffect
{
    public override bool IncludeInTutorialKarmaOfferPool() => true;
}
