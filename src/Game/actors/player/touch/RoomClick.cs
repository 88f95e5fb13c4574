using System.Numerics;

/// <summary>A click into the room.</summary>
/// <param name="Seen">The place in the world that the player saw under the mouse when deciding to click.</param>
/// <param name="Now">The place that lies under the mouse by now, since the view may have moved.</param>
/// <param name="Hero">The cell on which the hero stands.</param>
readonly record struct RoomClick(Vector2 Seen, Vector2 Now, Grid Hero)
{
    public Grid? Cell => GridRepository.Instance.CellAt(Seen);
}
