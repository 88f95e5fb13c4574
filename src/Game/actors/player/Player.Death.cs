using System.Collections;
using Audio.BGM;
using Engine;

/// <summary>How a hero dies. Once in a run the player is asked whether it comes back to life.</summary>
public partial class Player
{
    Routine? _dying;

    public bool ResurrectionAvailable { get; set; } = true;

    /// <summary>The time was up or the player gave up, so nothing brings the hero back.</summary>
    public bool IsForcedDeathInProgress { get; private set; }

    /// <summary>Who or what killed the hero; null while it lives, and when the player has given up.</summary>
    public Feller? Feller { get; private set; }

    /// <summary>Until the player has answered whether the hero comes back, nothing gets him up.</summary>
    public override bool CanReceiveStatusEffect(StatusType status) =>
        HealthSystem.IsHittable && base.CanReceiveStatusEffect(status);

    public override bool CanBePushed() => HealthSystem.IsHittable && base.CanBePushed();

    public void ForceKill()
    {
        if (IsDie)
            return;
        IsForcedDeathInProgress = true;
        ResurrectionAvailable = false;
        HealthSystem.ReleaseImmortal();
        HealthSystem.ForceKill();
    }

    /// <param name="invulnerabilitySeconds">0 for none.</param>
    public void Resurrect(int hpAmount, float invulnerabilitySeconds)
    {
        if (IsDie)
            return;
        _dying?.Stop();
        Feller = null;
        Bgm.Raise(BgmEvent.Resurrected);
        // The music still plays for a dying hero, so it must be told the next state even if that is the same as before.
        _bgmLowPassActive = null;
        HealthSystem.ReleaseImmortal();
        HealthSystem.SetCurrentHealth(hpAmount, HealthSystem.CurrentShield);
        // Saved with his new health: somebody alive who has none counts as never hurt, and would come back whole.
        MarkRun(isDefeated: false, isReviveUsed: true);
        // What has killed the hero would do so again.
        ConditionHandler.EndSuffering();
        HeroCheats.ApplyTo(this);
        GameManager.Instance.onGameStop = false;
        thisController.UnlockInputAfterDeathRecovery();
        CancelCurrentActionAndIdle(true, true);
        ClearIceSlipStateAfterRevive();
        PlayReviveSequence(1);
        // The hero blinks as long as nothing can hurt him.
        if (invulnerabilitySeconds > 0)
            ApplyInvincibilityWithBlink(invulnerabilitySeconds);
        EventManager.Instance.BroadcastPlayerRevived(this);
    }

    public void PlayResurrectionEffect() =>
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.Resurrection,
            Object.Position,
            category: EffectCategory.Player
        );

    public void ClearIceSlipStateAfterRevive()
    {
        MoveSystem.noJumpFlag = MoveSystem.isIceSlipping = false;
        Animate(CharacterAnimID.Slip, false);
    }

    /// <param name="speed">Of its animator; 0 for the first picture alone.</param>
    public void PlayReviveSequence(float speed)
    {
        Animator.Play("Revive");
        Animator.Speed = speed;
    }

    /// <summary>
    /// Lets the hero get up, so fast. With a speed of 0 it lies there until this is called with another one.
    /// </summary>
    public void PlayWakeUpSequence(float speed)
    {
        if (speed == 0)
            Animator.Play("WakeUp");
        Animator.Speed = speed;
    }

    public void FinishWakeUpSequence() => Animator.Speed = 1;

    /// <summary>
    /// Shows the blow that killed the hero, before anything else follows. A player who gives up sees none.
    /// </summary>
    public IEnumerator Co_ShowLastBlow()
    {
        if (!IsForcedDeathInProgress && Feller is not null)
            yield return Object.Need<LastBlow>().Co_Stand(HealthSystem.LastDamageInfo.Attacker);
    }

    protected override void HandleDeath()
    {
        _dying?.Stop();
        if (!IsForcedDeathInProgress)
            Feller = Feller.Of(HealthSystem.LastDamageInfo);
        thisController.LockInputForDeath();
        MarkRun(isDefeated: true, isReviveUsed: _isReviveUsed);
        GameManager game = GameManager.Instance;
        if (game.ShouldTriggerCampReturnTutorial() || game.Mode is { OffersRevival: false })
            ResurrectionAvailable = false;
        Bgm.Raise(BgmEvent.PlayerDied);
        game.onGameStop = true;
        if (ResurrectionAvailable)
        {
            ResurrectionAvailable = false;
            _dying = Run(Co_AskForRevival());
            return;
        }
        base.HandleDeath();
        game.HandlePlayerDefeat(this);
    }

    /// <summary>Until the player has answered, the hero isn't dead and keeps its cell.</summary>
    IEnumerator Co_AskForRevival()
    {
        yield return Co_ShowLastBlow();
        ClearAnimatorParameters();
        ResetColorInstant();
        ShowFall(Animator);
        yield return Object.Need<DyingMoment>().Co_Show(ChildTransform, Co_WaitForAnswer());
    }

    /// <summary>
    /// The player's answer stops this routine. If anything else closes the question, it is asked again. While he has
    /// another screen open, such as the settings, it waits.
    /// </summary>
    IEnumerator Co_WaitForAnswer()
    {
        const float HudSeconds = 0.3f;
        // The attacker ends his blow first.
        yield return null;
        GameManager game = GameManager.Instance;
        if (game.ShouldResolveCurrentBossRoomDeathAsClear())
        {
            game.ResolveCurrentBossRoomDeathAsClear();
            yield break;
        }
        FixedCanvasManager.InstanceOrNone?.FadeRootOnlyTo(0, HudSeconds);
        try
        {
            while (PopupCanvasManager.InstanceOrNone is { } popups)
            {
                // He may give up there, and is on his way home then.
                if (!popups.IsRevivalOffered && UIManager.Instance.CurrentOpenPopup is null && !game.onTransition)
                    popups.OpenResurrectPopup();
                yield return null;
            }
        }
        finally
        {
            FixedCanvasManager.InstanceOrNone?.FadeRootOnlyTo(1, HudSeconds);
        }
        if (CurrentHp < 1)
            ForceKill();
    }
}
