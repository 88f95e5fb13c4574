/// <summary>Shows rooms as a whole in each mode that wants it (<see cref="SpecialMode.ShowsWholeRooms"/>).</summary>
public class EventModeManager : Singleton<EventModeManager>
{
    public float cameraViewMultiplier = 1.4f;
    public bool hideLightingOverlay = true;

    readonly WholeRoomView _view = new();

    /// <summary>
    /// Needs both: with the overlay setting off, a room can be shown whole while this stays false.
    /// </summary>
    public static bool FullVisibilityActive => Instance._view.IsOn && Instance.hideLightingOverlay;

    protected override void LateUpdate()
    {
        // Asked again on each update, so the view ends without a call from outside once the run,
        // the living room or the mode's wish is gone.
        if (
            GameManager.Instance is
            { CurrentState: GameManager.GameState.InRun, CurrentRoom.IsAlive: true, Mode.ShowsWholeRooms: true }
        )
            _view.Show(CameraController.Instance, cameraViewMultiplier, hideLightingOverlay);
        else
            _view.End();
    }

    /// <summary>
    /// A disabled component gets no more updates, so the view has to be ended here.
    /// </summary>
    protected override void Disabled() => _view.End();

    protected override void SceneLeft() => _view.End();
}
