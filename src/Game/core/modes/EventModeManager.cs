/// <summary>The rooms of the puzzles are seen as a whole, without darkness.</summary>
public class EventModeManager : Singleton<EventModeManager>
{
    public float cameraViewMultiplier = 1.4f;
    public bool hideLightingOverlay = true;

    readonly WholeRoomView _view = new();

    public static bool FullVisibilityActive => Instance._view.IsOn && Instance.hideLightingOverlay;

    static bool IsPuzzle =>
        GameManager.Instance.CurrentState == GameManager.GameState.InRun
        && GameManager.Instance.CurrentRoom is { Type: RoomType.IcePuzzle or RoomType.Sokoban };

    protected override void LateUpdate()
    {
        if (!IsPuzzle)
            _view.End();
        // Waves show their rooms in the same way, and come first.
        else if (!WaveModeManager.FullVisibilityActive)
            _view.Show(CameraController.Instance, cameraViewMultiplier, hideLightingOverlay);
    }

    protected override void Disabled() => _view.End();

    protected override void SceneLeft() => _view.End();
}
