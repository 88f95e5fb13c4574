/// <summary>What starts an attack.</summary>
public enum AttackType
{
    /// <summary>The attack comes by itself, whenever it is ready.</summary>
    Time = 0,

    /// <summary>The attack comes on request, such as by a blow of an animation.</summary>
    Event = 1,

    /// <summary>An action of its owner.</summary>
    Action = 2,
}
