using Audio.SFX;
using Engine;

/// <summary>What a karma card costs, for some floors.</summary>
public abstract class KarmaNegativeEffect : KarmaCardEffect
{
    /// <summary>Appears above the hero or enemy that the curse strikes, so that players see what happened.</summary>
    public Picture? sign;

    double _nextSign;

    /// <summary>As long as it lasts, every enemy is an elite.</summary>
    public virtual bool ForcesElites => false;

    /// <summary>Shows that the curse has struck that hero or enemy.</summary>
    public void ShowOn(Character struck)
    {
        CurseSign.Show(sign, struck);
        Sfx.PlayAt(SfxId.UI_KarmaSmoke, struck.Object.Position);
    }

    /// <summary>For a curse that would otherwise show its sign many times a second.</summary>
    public void ShowNowAndThen(Character struck)
    {
        const float SecondsBetween = 1.5f;
        if (!struck.Clock.IsOver(_nextSign))
            return;
        _nextSign = struck.Clock.Time + SecondsBetween;
        ShowOn(struck);
    }

    /// <summary>Shows that the curse has laid that trap.</summary>
    protected void ShowOn(Trap laid)
    {
        CurseSign.Show(sign, laid.Object);
        Sfx.PlayAt(SfxId.UI_KarmaSmoke, laid.Object.Position);
    }
}
