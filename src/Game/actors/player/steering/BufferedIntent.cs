/// <summary>
/// What the player wants the hero to do, from the end of a press until it is done: a tap that way, or the skill.
/// </summary>
/// <param name="IsChosen">He has pointed at what the hero is to touch. It isn't just in the way.</param>
readonly record struct BufferedIntent(
    PlayerController.ActionType Type,
    Direction Dir,
    Glance Glance,
    bool IsChosen = false
)
{
    public bool IsTap => Type == PlayerController.ActionType.Tap;
}
