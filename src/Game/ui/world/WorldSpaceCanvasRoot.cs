using System.Numerics;
using Engine;

/// <summary>
/// The canvas that lies in the world: what is placed on it moves with the camera and keeps the sizes of a screen.
/// Places on its layers are those of the world times <see cref="UnitsPerCell"/>.
/// </summary>
public sealed partial class WorldSpaceCanvasRoot : Singleton<WorldSpaceCanvasRoot>
{
    /// <summary>
    /// Holds the layers; left out, the canvas itself. Layers that a file puts there are known by their names.
    /// </summary>
    public Box? contentRoot;

    /// <summary>Without a camera of its own, it follows the one through which the world is seen.</summary>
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

    /// <summary>Something on one of the layers, over that point of the world.</summary>
    public void PutAt(SceneObject thing, Vector2 world)
    {
        thing.LocalPosition = world * UnitsPerCell;
        // A box is placed anew for each picture.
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
