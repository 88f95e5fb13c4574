/// <summary>
/// Has quests for the hero in the camp, and sells things when he meets her during a run. She appears after a newcomer's
/// first death.
/// </summary>
public sealed class Npc_Zeriz : NPC
{
    public override bool Initialize(Grid? newGrid)
    {
        if (SaveLoadDataManager.Instance.IsDeathTutorialDone)
            return base.Initialize(newGrid);
        Object.IsOn = false;
        return false;
    }

    public override void Interact(Player player)
    {
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        if (GameManager.Instance.CurrentState == GameManager.GameState.Camp)
        {
            popups.OpenQuestPopup();
            return;
        }
        var room = Object.NeedInParents<RoomController>();
        popups.shopPopupController.Open(
            player,
            customLootTable: null,
            RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "zeriz_shop", new(Object.Position, 0), 0),
            room
        );
    }
}
