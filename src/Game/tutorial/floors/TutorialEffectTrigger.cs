using Engine;

/// <summary>
/// Marks a cell for a light that leads somewhere. Other classes can also switch that light on directly.
/// </summary>
public sealed class TutorialEffectTrigger : Component, ITileMark
{
    public TutorialFloorTriggerType triggerType;
    public EnviormentEffectType effectType = EnviormentEffectType.FloorGuide;

    Ref<SceneObject> _spawnedEffect;

    public void Place(Grid cell, RoomController room) =>
        TutorialManager.Instance.RegisterTriggerLocation(triggerType, cell.vector3Pos, effectType);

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
