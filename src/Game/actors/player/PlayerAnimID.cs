/// <summary>What the animators of heroes understand besides.</summary>
public static class PlayerAnimID
{
    public const string MoveType = "MoveType";
    public const string Casting = "Charge";
    public const string PlayerSkill = "Skill";
}
