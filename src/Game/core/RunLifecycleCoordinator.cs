/// <summary>The steps of a run, for those who lead it.</summary>
public partial class RunLifecycleCoordinator(GameManager manager)
{
    public void MoveToNextFloor() => manager.MoveToNextFloor();
    public void StartSavedRoom() => manager.StartSavedRoom();
    public void ContinueFromSave() => manager.ContinueFromSave();
    public void HandlePlayerDefeat(Player player) => manager.HandlePlayerDefeat(player);
}
