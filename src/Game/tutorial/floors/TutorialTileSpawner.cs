using Engine;

/// <summary>Marks a cell on which a lesson begins, and perhaps a light that leads there.</summary>
public sealed class TutorialTileSpawner : Component, ITileMark
{
    public TutorialStepType tutorialType = TutorialStepType.WakeUp;

    /// <summary>Changes nothing.</summary>
    public bool useMultiStep;
    public bool oneTimeOnly = true;
    public TutorialFloorTriggerType floorTriggerType;
    public EnviormentEffectType effectType = EnviormentEffectType.FloorGuide;

    /// <summary>Only names the object of the trigger.</summary>
    public string customTutorialKey = "";

    // For code outside of this game.
    public TutorialStepType TutorialType => tutorialType;
    public bool UseMultiStep => useMultiStep;
    public bool OneTimeOnly => oneTimeOnly;
    public TutorialFloorTriggerType FloorTriggerType => floorTriggerType;
    public EnviormentEffectType EffectType => effectType;

    public void Place(Grid cell, RoomController room)
    {
        var trigger = new SceneObject($"TutorialTrigger_{GetTutorialKey()}", room.Object)
        {
            Position = new(cell.x, cell.y),
        };
        trigger.Add(new TutorialTrigger { tutorialType = tutorialType, oneTimeOnly = oneTimeOnly });
        TileResolver.InitializeGridComponents(trigger, cell, room);
        TutorialManager.Instance.RegisterTriggerLocation(floorTriggerType, cell.vector3Pos, effectType);
    }

    public string GetTutorialKey() =>
        customTutorialKey.Length > 0 ? customTutorialKey : $"tutorial_{tutorialType.ToString().ToLowerInvariant()}";
}
