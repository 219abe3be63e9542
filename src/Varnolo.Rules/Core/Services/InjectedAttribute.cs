namespace Varnolo.Core.Services;

/// <summary>
/// Marks a partial property that holds a service: the build writes the <see cref="IServiceReceiver.ResolveDependencies"/>
/// that fills it. What else a class does when its services are there stands in its
/// <c>partial void OnResolved(ServiceDependencyResolver dependencyResolver)</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
internal sealed class InjectedAttribute : Attribute;
