using Engine;

/// <summary>Marks a cell for a light that leads somewhere. Lessons switch on all lights of one kind.</summary>
public sealed class TutorialEffectTrigger : Component, ITileMark
{
    public TutorialFloorTriggerType triggerType;
    public EnviormentEffectType effectType = EnviormentEffectType.FloorGuide;

    Ref<SceneObject> _spawnedEffect;

    public void Place(Grid cell, RoomController room) =>
        TutorialManager.Instance.RegisterTriggerLocation(triggerType, cell.vector3Pos, effectType);

    // For code outside of this game, to switch on this light alone.

    public void Activate()
    {
        if (_spawnedEffect.Now is not { IsActive: true })
            _spawnedEffect = FloorLights.Shine(effectType, Object.Position);
    }

    public void Deactivate()
    {
        if (_spawnedEffect.Now is { } shown)
            Pool.Return(shown);
        _spawnedEffect = default;
    }
}
