/// <summary>
/// What the player wants the hero to do, from the end of a press until it is done: a tap that way, or the skill.
/// </summary>
/// <param name="PressedAt">The real time at which its press or click began.</param>
/// <param name="SeenAt">
/// The real time of what he saw when he decided on it. Whatever is newer he can't have meant.
/// </param>
/// <param name="IsChosen">He has pointed at what the hero is to touch. It isn't just in the way.</param>
public readonly record struct BufferedIntent(
    PlayerController.ActionType Type,
    Direction Dir,
    double PressedAt,
    double SeenAt,
    bool IsChosen = false
)
{
    public bool IsTap => Type == PlayerController.ActionType.Tap;
}
