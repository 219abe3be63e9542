namespace Varnolo.Core.Services;

/// <summary>
/// Marks a partial property that holds a service. The build generates the <see cref="IServiceReceiver.ResolveDependencies"/>
/// that sets it. To do more once the services are available, implement
/// <c>partial void OnResolved(ServiceDependencyResolver dependencyResolver)</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
internal sealed class InjectedAttribute : Attribute;
