using Audio.SFX;

/// <summary>Leads out of the karma shop. The camp opens it, and then it stays open whatever the room does.</summary>
public sealed class KarmaShopPortal : Portal
{
    const float SecondsToSound = 0.3f;

    protected override void Created()
    {
        base.Created();
        (openBoolName, portalUnlockDelay, lockedByDefault) = ("Open", 1, true);
    }

    public override void Unlock()
    {
        if (IsOpen) return;
        manuallyOpened = true;
        SetGateState(true, immediate: false);
        Run(Co_Sound());
    }

    public override void OnCharacterEnter(Character character)
    {
        if (character is Player) GameManager.Instance?.ProceedCampToLobby();
    }

    protected override bool ShouldFollowClearState(RoomController? room) => false;

    System.Collections.IEnumerator Co_Sound()
    {
        yield return Engine.Wait.RealSeconds(SecondsToSound);
        Sfx.PlayAt(SfxId.World_FateRift_ReinGate_Activate, Object.Position);
    }
}
