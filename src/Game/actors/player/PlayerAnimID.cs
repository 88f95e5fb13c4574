/// <summary>What the animators of heroes know beside <see cref="CharacterAnimID"/>.</summary>
public static class PlayerAnimID
{
    public const string MoveType = "MoveType";
    public const string Casting = "Charge";
    public const string PlayerSkill = "Skill";
}
