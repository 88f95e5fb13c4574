using System.Collections;
using System.Reflection;

namespace Engine;

/// <summary>
/// A template in the order in which its copies are made: flat, with inner references as places in the lists.
/// </summary>
sealed class TemplatePlan
{
    readonly List<TemplateObject> _objects = [];
    readonly List<int> _parents = [];
    readonly List<Part> _parts = [];

    public TemplatePlan(TemplateObject root)
    {
        var places = new Dictionary<object, int>();
        List(root, -1, places);
        foreach (Part part in _parts)
            part.Values = [.. part.Of.Values.Select(value => new Value(value.Key, value.Value, places))];
    }

    public TemplateCopy Make()
    {
        var objects = new SceneObject[_objects.Count];
        var components = new Component[_parts.Count];
        for (int i = 0; i < objects.Length; i++)
            objects[i] =
                i == 0
                    ? SceneObject.Detached(_objects[i].name)
                    : new SceneObject(_objects[i].name, objects[_parents[i]]);
        for (int i = 0; i < components.Length; i++)
            // CreateInstance gives null only for an empty Nullable, and components are classes.
            components[i] = objects[_parts[i].Object].Add((Component)Activator.CreateInstance(_parts[i].Type, true)!);
        (objects[0].LocalPosition, objects[0].IsOn) = (_objects[0].position, _objects[0].isOn);
        for (int i = 0; i < objects.Length; i++)
            if (_objects[i].usesRealTime is { } real)
                objects[i].UsesRealTime = real;
        var copy = new TemplateCopy(this, objects, components);
        Restore(copy);
        return copy;
    }

    public void Restore(TemplateCopy copy)
    {
        for (int i = 0; i < _parts.Count; i++)
        {
            Component component = copy.Components[i];
            foreach (Value value in _parts[i].Values)
                value.Set(component, copy);
            component.IsOn = _parts[i].Of.IsOn;
        }
        for (int i = 0; i < _objects.Count; i++)
        {
            (SceneObject to, TemplateObject from) = (copy.Objects[i], _objects[i]);
            (to.LocalScale, to.LocalAngle) = (from.scale, from.angle);
            // Where the whole copy lies and when it is switched on is up to whoever uses it.
            if (i > 0)
                (to.LocalPosition, to.IsOn) = (from.position, from.isOn);
        }
    }

    void List(TemplateObject at, int parent, Dictionary<object, int> places)
    {
        int place = places[at] = _objects.Count;
        _objects.Add(at);
        _parents.Add(parent);
        foreach (TemplateComponent component in at.Components)
        {
            places[component] = _parts.Count;
            _parts.Add(new(component, place));
        }
        foreach (TemplateObject child in at.Children)
            List(child, place, places);
    }

    sealed class Part(TemplateComponent of, int place)
    {
        public TemplateComponent Of => of;
        public Type Type { get; } = of.Sample.GetType();
        public int Object => place;
        public Value[] Values { get; set; } = [];
    }

    /// <summary>What one field of each copy gets.</summary>
    sealed class Value
    {
        readonly FieldInfo _field;

        // Either a value that all copies share, or a function that makes one for each copy. With functions alone the
        // start would take some megabytes more.
        readonly object? _shared;
        readonly Func<TemplateCopy, object>? _own;

        public Value(FieldInfo field, object value, Dictionary<object, int> places)
        {
            _field = field;
            if (value is TemplateObject)
                _own = ObjectAt(places[value]);
            else if (value is TemplateComponent)
                _own = ComponentAt(places[value]);
            else if (TemplateComponent.IsInner(value))
                _own = copy => Parts(copy, (object[])value, places);
            // A component may change its own list, but not that of its neighbours.
            else if (value is Array array)
                _own = _ => array.Clone();
            else if (value is IList or IDictionary)
                _own = _ => Activator.CreateInstance(field.FieldType, value)!; // Lists are classes, too.
            else
                _shared = value;
        }

        public void Set(Component component, TemplateCopy copy) =>
            _field.SetValue(component, _own is null ? _shared : _own(copy));

        static Func<TemplateCopy, object> ObjectAt(int place) => copy => copy.Objects[place];

        static Func<TemplateCopy, object> ComponentAt(int place) => copy => copy.Components[place];

        object Parts(TemplateCopy copy, object[] parts, Dictionary<object, int> places)
        {
            // Only fields of parts get here, and those have a type of part.
            var array = Array.CreateInstance(TemplateFormat.PartType(_field.FieldType, out _)!, parts.Length);
            for (int i = 0; i < parts.Length; i++)
                array.SetValue(
                    parts[i] is TemplateObject ? copy.Objects[places[parts[i]]] : copy.Components[places[parts[i]]],
                    i
                );
            // Lists are classes, too.
            return _field.FieldType.IsGenericType ? Activator.CreateInstance(_field.FieldType, array)! : array;
        }
    }
}
