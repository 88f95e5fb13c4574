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
        if (light is not null)
            light.IsOn = false;
        yield return Wait.While(() => TransitionCanvasManager.Instance.IsCovered);
        yield return Wait.RealSeconds(SecondsToSound);
        Sfx.PlayAt(SfxId.World_FateRift_ReinGate_Activate, Object.Position);
        if (light?.Get<RoomLight>() is not { } glow)
            yield break;
        float strength = glow.strength;
        glow.strength = 0;
        light.IsOn = IsOpen;
        Game.Tweens.Run(light, LightSeconds, part => glow.strength = strength * part).With(Ease.OutQuad);
    }
}
