namespace Engine;

/// <summary>
/// For a component on the outermost object of a template that needs more than its own fields, such as other components
/// or children with certain names. It is asked once everything has been read.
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
