/*
 * Each time it is enabled, it copies the boss's name once from the boss bar, which must hold it by
 * then, and starts one coroutine that runs band, name and camera shake in turn.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Names a boss while he is shown: a dark band opens, and his name falls into it.</summary>
public sealed class BossIntroPanel : Component
{
    const float OpenSeconds = 0.18f,
        FallSeconds = 0.3f,
        FallScale = 2.6f,
        ShakeSeconds = 0.25f,
        ShakeCells = 0.08f;

    public required Group group;
    public required Box band,
        bossName;
    public required Text words;

    protected override void Enabled()
    {
        words.Value = FixedCanvasManager.InstanceOrNone?.bossBar.bossName.Value ?? "";
        Run(Co_Open());
    }

    IEnumerator Co_Open()
    {
        // Full width but no height, so the band opens only vertically.
        band.Object.LocalScale = new(1, 0);
        group.alpha = 0;
        yield return band.Object.ScaleTo(Vector2.One, OpenSeconds).With(Ease.OutBack);
        bossName.Object.LocalScale = new(FallScale);
        // Not waited for, so the group fades in while the name shrinks from 2.6 to 1, both over
        // 0.3 s.
        Game.Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 1, FallSeconds);
        yield return bossName.Object.ScaleTo(1, FallSeconds).With(Ease.InCubic);
        CameraController.InstanceOrNone?.ShakeCamera(ShakeSeconds, ShakeCells);
    }
}
