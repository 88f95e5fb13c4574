/*
 * Switches the floor count and its sign on or off together, and writes the count during a run.
 * This happens when it is enabled and at each room start.
 */
using Engine;

/// <summary>How far the run has come, such as 3 / 10.</summary>
public sealed class FloorDisplay : Component
{
    public required Text floorText;
    public required Box sign;

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events) events.OnRoomStart += Show;
        // Null will do, since Show reads everything from the stage manager and nothing from the
        // room.
        Show(null);
    }

    protected override void Disabled()
    {
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnRoomStart -= Show;
    }

    void Show(Room? room)
    {
        bool isInRun = StageManager.Instance is { IsInCampMode: false, ActiveStageData: not null };
        sign.Object.IsOn = floorText.Object.IsOn = isInRun;
        if (isInRun && StageManager.Instance is { } stage) floorText.Show("hud.floor", stage.GetDisplayedCurrentFloor(), stage.GetDisplayedTotalFloors());
    }
}
