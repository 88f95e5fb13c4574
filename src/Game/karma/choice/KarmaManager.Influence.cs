using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>What is seen of a card that was taken.</summary>
public partial class KarmaManager
{
    const float KarmaSmokeReturnDelay = 1.25f;

    public void ShowKarmaInfluenceBannerAndFx(float displaySeconds)
    {
        PopupCanvasManager.InstanceOrNone?.ShowKarmaInfoMessage(displaySeconds);
        if (
            GameManager.InstanceOrNone?.ActivePlayer is not { } hero
            || ObjectPoolManager.InstanceOrNone is not { } pool
        )
            return;
        if (
            pool.Get<Effect>((int)PlayerEffectType.KarmaSmoke, hero.Object.Position, category: EffectCategory.Player) is
            { } smoke
        )
            Run(Co_Return(smoke));
        Sfx.Play(SfxId.UI_KarmaSmoke);
    }

    static IEnumerator Co_Return(Ref<SceneObject> smoke)
    {
        yield return Wait.RealSeconds(KarmaSmokeReturnDelay);
        if (smoke.Now is { IsActive: true } still)
            ObjectPoolManager.InstanceOrNone?.Return(still);
    }
}
