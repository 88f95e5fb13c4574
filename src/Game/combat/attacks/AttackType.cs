/// <summary>What starts an attack.</summary>
public enum AttackType
{
    /// <summary>The attack comes by itself, whenever it is ready.</summary>
    Time = 0,

    /// <summary>The attack comes when something asks for it, such as a later hit of another attack.</summary>
    Event = 1,

    /// <summary>An action of its owner.</summary>
    Action = 2,
}
