using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>Shows that a card was taken.</summary>
public partial class KarmaManager
{
    const float KarmaSmokeReturnDelay = 1.25f;

    /// <summary>Whoever has taken so many cards knows what they do. The words would only hide the way out.</summary>
    const int TimesTold = 3;
    const string Told = "popup.karma_info";

    public void ShowKarmaInfluenceBannerAndFx(float displaySeconds)
    {
        if (ToldBefore.Times(Told) < TimesTold)
        {
            ToldBefore.Keep(Told);
            PopupCanvasManager.Instance.ShowKarmaInfoMessage(displaySeconds);
        }
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return;
        SceneObject? smoke = ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.KarmaSmoke,
            hero.Object.Position,
            category: EffectCategory.Player
        );
        // Time may hardly move yet, and the player must see what is at the hero's feet.
        smoke?.UsesRealTime = true;
        Run(Co_Return(smoke));
        Sfx.Play(SfxId.UI_KarmaSmoke);
    }

    static IEnumerator Co_Return(Ref<SceneObject> smoke)
    {
        yield return Wait.RealSeconds(KarmaSmokeReturnDelay);
        if (smoke.Now is not { } gone)
            yield break;
        gone.UsesRealTime = false;
        ObjectPoolManager.Instance.Return(gone);
    }
}
