using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Introduces a boss: the camera moves to him, his name is shown, and the camera returns to the hero. If it is cut
/// short, everything that it has changed is restored.
/// </summary>
sealed class BossEntrance(EnemyBoss boss, FixedCanvasManager hud, Action warn)
{
    const float HudFadeSeconds = 0.5f,
        WaySeconds = 1.5f,
        NamedSeconds = 3,
        BackSeconds = 0.8f,
        LightRadius = 20,
        Nearer = 1.3f,
        NearerSeconds = 0.35f;

    /// <summary>How far above the boss's feet the camera aims, so that all of him is visible.</summary>
    const float FaceHeight = 1;

    readonly GameManager _game = GameManager.Instance;
    readonly CameraController _camera = CameraController.Instance;

    // Both are null where a playground places the boss before the hero.
    readonly PlayerController? _keys = GameManager.Instance.ActivePlayer?.thisController;
    readonly RoomLight? _light = GameManager.Instance.ActivePlayer?.Object.GetInChildren<RoomLight>(alsoInactive: true);
    readonly Clock _clock = boss.Game.Clock;

    public IEnumerator Co_Play()
    {
        // An introduction that has just ended may still be restoring the light.
        if (_light is not null)
            boss.Game.Tweens.Kill(_light, atEnd: true);
        float radius = _light?.radius ?? 0;
        _game.NotifyBossIntroCinematicBegin();
        boss.HealthSystem.ApplyImmortal(float.MaxValue);
        try
        {
            // The room has begun by the next step.
            yield return null;
            _game.StopPlay(this);
            _keys?.Lock(this);
            hud.FadeRootOnlyTo(0, HudFadeSeconds);
            hud.SetBossHpVisible(false);
            Widen(LightRadius, WaySeconds);
            Vector2 home = _camera.Object.Position,
                there = boss.Object.Position + new Vector2(0, FaceHeight);
            yield return Co_Pan(home, there, WaySeconds, Ease.InOutQuad);

            boss.Animator.SetTrigger(CharacterAnimID.Encounter);
            _camera.ZoomTo(Nearer, NearerSeconds);
            warn();
            PopupCanvasManager.Instance.ShowBossIntroUI(true);
            yield return Wait.Seconds(NamedSeconds);

            PopupCanvasManager.Instance.ShowBossIntroUI(false);
            _camera.RestoreZoom(BackSeconds);
            yield return Co_Pan(there, home, BackSeconds, Ease.OutQuad);
        }
        finally
        {
            GiveBack(radius);
        }
        boss.Time.TryStart();
    }

    /// <param name="radius">The radius of the hero's light before the introduction.</param>
    void GiveBack(float radius)
    {
        PopupCanvasManager.InstanceOrNone?.ShowBossIntroUI(false);
        if (_camera.IsAlive)
        {
            _camera.ClearFixedWorldPosition();
            _camera.RestoreZoom(BackSeconds);
        }
        Widen(radius, BackSeconds);
        if (hud.IsAlive)
        {
            hud.FadeRootOnlyTo(1, HudFadeSeconds);
            hud.GetBossHpGroup().Appear(HudFadeSeconds);
        }
        if (_keys is { IsAlive: true })
            _keys.Unlock(this);
        boss.HealthSystem.ReleaseImmortal();
        _game.ResumePlay(this);
        _game.NotifyBossIntroCinematicEnd();
    }

    IEnumerator Co_Pan(Vector2 from, Vector2 to, float seconds, Ease ease)
    {
        for (double start = _clock.Time; !_clock.IsOver(start + seconds); )
        {
            _camera.SetFixedWorldPosition(Vector2.Lerp(from, to, ease.At((float)(_clock.Time - start) / seconds)));
            yield return null;
        }
        _camera.SetFixedWorldPosition(to);
    }

    /// <summary>Changes the light around the hero, so that the whole room is visible.</summary>
    void Widen(float to, float seconds)
    {
        if (_light is not { IsAlive: true } light)
            return;
        light.Game.Tweens.Kill(light);
        float from = light.radius;
        light.Game.Tweens.Run(light, seconds, part => light.radius = float.Lerp(from, to, part)).With(Ease.OutQuad);
    }
}
