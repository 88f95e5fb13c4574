using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Leads out of the karma shop. The camp opens it, not the room like other portals, and then it stays open.
/// </summary>
public sealed class KarmaShopPortal : Portal
{
    const float SecondsToSound = 0.3f,
        LightSeconds = 0.6f;

    /// <summary>What shines on the object that <see cref="Portal.light"/> names.</summary>
    public required RoomLight glow;

    /// <summary>Whether the hero stands before the gate.</summary>
    bool _isBefore;

    public override void Unlock()
    {
        if (IsOpen)
            return;
        manuallyOpened = true;
        SetGateState(true, immediate: false);
        Run(Co_LightUp());
    }

    public override void OnCharacterEnter(Character character)
    {
        if (character is Player)
            GameManager.Instance.ProceedCampToLobby();
    }

    /// <summary>While the gate is shut, Hazel calls the hero back.</summary>
    public override void Interact(Player player)
    {
        if (IsOpen)
            base.Interact(player);
        else
            Run(Remarks.Co_Say("lesson.hazel.4", Game.Scenes.Find<Npc_Hazel>()?.Object, BubblePlace.Below));
    }

    /// <summary>She also calls when he only comes to it, whichever hand has led him there.</summary>
    protected override void Update()
    {
        base.Update();
        GameManager game = GameManager.Instance;
        Player? hero = game.CurrentState == GameManager.GameState.Camp ? game.ActivePlayer : null;
        bool isBefore =
            hero?.ThisGrid is { } cell
            && !game.InGamePlayPauseCheck()
            && !TutorialManager.Instance.IsRunningSequence
            && ThisGrid?.StepsTo(cell) == 1;
        if (hero is not null && isBefore && !_isBefore && !IsOpen)
            Interact(hero);
        _isBefore = isBefore;
    }

    /// <summary>Hazel has said goodbye.</summary>
    protected override void StepCompleted(TutorialStepType step)
    {
        if (step == TutorialStepType.KarmaShopReturn && GameManager.Instance.ShouldUnlockKarmaShopPortal())
            Unlock();
    }

    protected override bool ShouldFollowClearState(RoomController? room) => false;

    /// <summary>
    /// The gate can be used at once. Its light and sound wait until the cover is gone, so that the player notices them.
    /// </summary>
    IEnumerator Co_LightUp()
    {
        glow.Object.IsOn = false;
        yield return Wait.While(() => TransitionCanvasManager.Instance.IsCovered);
        yield return Wait.RealSeconds(SecondsToSound);
        Sfx.PlayAt(SfxId.World_FateRift_ReinGate_Activate, Object.Position);
        float strength = glow.strength;
        glow.strength = 0;
        glow.Object.IsOn = IsOpen;
        Game.Tweens.Run(glow, LightSeconds, part => glow.strength = strength * part).With(Ease.OutQuad);
    }
}
