/// <summary>Parameters and states that the animators of all characters know.</summary>
public static class CharacterAnimID
{
    /// <summary>
    /// The compiler can't check these texts against the animators, so whoever changes one must
    /// change the same name there, letter for letter.
    /// </summary>
    public const string Direction = "Direction";
    public const string Move = "Move";
    public const string Attack = "Attack";
    public const string Dash = "Dash";
    public const string DashReady = "DashReady";
    public const string TeleportStart = "TeleportStart";
    public const string TeleportEnd = "TeleportEnd";
    public const string Disappear = "Disappear";
    public const string Appear = "Appear";
    public const string Encounter = "Encounter";
    public const string Transform = "Transform";
    public const string Hit = "Hit";
    public const string Die = "Die";
    /// <summary>
    /// Only here does the text differ from the constant's name, so nameof(Jump) would yield "Jump"
    /// and not the "JumpUp" that the animators know.
    /// </summary>
    public const string Jump = "JumpUp";
    public const string Slide = "Slide";
    public const string Slip = "Slip";
    public const string Groggy = "Groggy";
    public const string MoveSpeed = "MoveSpeed";
    public const string AttackSpeed = "AttackSpeed";
    public const string SkillSpeed = "SkillSpeed";
}
