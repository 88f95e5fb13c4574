/*
 * Keeps a debug text hidden until a developer presses its key, and hides it again whenever a room
 * is entered. The subscription to room entry lasts only while the component is enabled.
 */
using Engine;

/// <summary>Tells developers which lesson runs. The key 8 shows and hides it.</summary>
public sealed class LessonLabel : Component
{
    public required Text tutorialDebugText;

    InputAction? _key;

    protected override void Created()
    {
        Hide();
        // For other players _key stays null, so the check in Update never succeeds.
        if (Game.Application.IsDeveloper)
            _key = Game.Of<Input>().Add(this, "tutorial-text", Key.Digit8);
    }

    protected override void Enabled() => EventManager.Instance.OnRoomEnter += RoomEntered;

    protected override void Update()
    {
        if (_key is { WasPressed: true })
            tutorialDebugText.Object.IsOn = !tutorialDebugText.Object.IsOn;
    }

    protected override void Disabled() => EventManager.Instance.OnRoomEnter -= RoomEntered;

    void RoomEntered(Room room) => Hide();

    void Hide() => tutorialDebugText.Object.IsOn = false;
}
