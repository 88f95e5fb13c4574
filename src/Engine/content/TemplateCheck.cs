namespace Engine;

/// <summary>
/// A component of a template's outermost object that needs more than its own fields: other parts, children by name.
/// Asked once everything is read.
/// </summary>
public interface IChecksTemplate
{
    void Check(Template template, ContentCheck check);
}

/// <summary>Hands a component the template that it stands in.</summary>
sealed class TemplateCheck(IChecksTemplate component, Template template) : IChecked
{
    public void Check(ContentCheck check) => component.Check(template, check);
}
