/// <summary>Makes heroes stronger for good. She is in the camp from the lesson on that introduces her.</summary>
public sealed class Npc_Reni : NPC
{
    public override bool Initialize(Grid? newGrid)
    {
        if (
            SaveLoadDataManager.Instance.IsAstraContentUnlockTutorialDone
            || TutorialManager.Instance.PendingAstraContentUnlock
            || TutorialManager.Instance.IsAstraContentUnlockRunning
        )
            return base.Initialize(newGrid);
        Object.IsOn = false;
        return false;
    }

    public override void Interact(Player player) => PopupCanvasManager.Instance.OpenAstraPopup();
}
