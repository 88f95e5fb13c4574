/// <summary>The one thing that a character does now.</summary>
public enum CharacterState
{
    Idle = 0,
    Moving = 1,
    Attacking = 2,
    Jumping = 3,
    Dash = 4,
    Disappear = 5,
    TeleportStart = 6,
    TeleportEnd = 7,
    Casting = 8,
    Skill = 9,
}
