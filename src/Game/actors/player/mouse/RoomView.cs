using System.Numerics;
using Engine;

/// <summary>What the player points into: the room as the camera shows it, with his hero on that cell.</summary>
readonly record struct RoomView(Camera Camera, Player Hero, Grid Own)
{
    /// <summary>Null while there is no hero in a room.</summary>
    public static RoomView? Now =>
        Game.Current.Drawing.Camera is { } camera && GameManager.Instance.ActivePlayer is { ThisGrid: { } own } hero
            ? new(camera, hero, own)
            : null;

    /// <summary>Whether the player points at the room there, and not at a button or a number before it.</summary>
    /// <param name="place">On the canvas.</param>
    public static bool IsBareAt(Vector2 place) =>
        !Game.Current.Screens.Covers(place) && Game.Current.Scenes.Find<NumberNames>()?.Find(place) is null;

    /// <summary>The cell that lies there now; null for none.</summary>
    /// <param name="place">On the canvas.</param>
    public Grid? CellAt(Vector2 place) => GridRepository.Instance.CellAt(Camera.ToWorld(place));
}
