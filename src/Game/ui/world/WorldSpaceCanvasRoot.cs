using System.Numerics;
using Engine;

/// <summary>
/// A canvas for messages and speech bubbles that belong to places in the world. What lies on it stays over its place
/// when the camera moves, but always has the same size on the screen. A place on it is a place in the world times
/// <see cref="UnitsPerCell"/>.
/// </summary>
public sealed partial class WorldSpaceCanvasRoot : Singleton<WorldSpaceCanvasRoot>
{
    /// <summary>
    /// Holds the layers. If it is left out, the canvas does. Layers from a file are found by their names.
    /// </summary>
    public Box? contentRoot;

    /// <summary>Whether it follows the main camera as long as it was given no other.</summary>
    public bool autoBindMainCamera = true;
    public Camera? initialCamera;

    readonly Dictionary<WorldSpaceCanvasLayer, Ref<Box>> _layerLookup = [];
    Ref<Camera> _assignedCamera;

    public Camera? Camera => _assignedCamera.Now ?? (autoBindMainCamera ? Game.Drawing.Camera : null);
    public Canvas? Canvas => Object.Get<Canvas>();
    public float UnitsPerCell => Camera?.UnitsPerCell ?? Picture.UnitsPerCell;

    /// <summary>The box of a layer, which is made when it is first asked for.</summary>
    public Box GetLayerRoot(WorldSpaceCanvasLayer layer)
    {
        if (_layerLookup.TryGetValue(layer, out Ref<Box> known) && known.Now is { } root)
            return root;
        SceneObject around = contentRoot?.Object ?? Object;
        root = around.Find(layer.ToString())?.Get<Box>() ?? new SceneObject(layer.ToString(), around).Add(new Box());
        _layerLookup[layer] = root;
        return root;
    }

    public void AttachToLayer(SceneObject target, WorldSpaceCanvasLayer layer, bool worldPositionStays)
    {
        Vector2 place = target.GetInParents<Canvas>(alsoInactive: true) is null
            ? target.Position
            : Camera?.ToWorld(target.Position) ?? Vector2.Zero;
        target.SetParent(GetLayerRoot(layer).Object);
        if (worldPositionStays)
            PutAt(target, place);
    }

    /// <summary>Puts something that lies on one of the layers over that point of the world.</summary>
    public void PutAt(SceneObject thing, Vector2 world)
    {
        thing.LocalPosition = world * UnitsPerCell;
        // The layout places boxes anew for each picture, by this value.
        if (thing.Get<Box>() is { } box)
            box.at = new(new(0.5f, 0.5f), thing.LocalPosition);
    }

    public void RegisterCamera(Camera? camera, bool overrideExisting)
    {
        if (camera is not null && (overrideExisting || _assignedCamera.Now is null))
            _assignedCamera = camera;
    }

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            RegisterCamera(initialCamera, overrideExisting: true);
    }

    protected override void LateUpdate()
    {
        if (Camera is { } camera)
            Object.Need<Box>().Shift = -(camera.Object.Position + camera.Shift) * camera.UnitsPerCell;
    }
}
